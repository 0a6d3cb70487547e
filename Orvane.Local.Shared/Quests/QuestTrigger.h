#pragma once

#include <memory>
#include <string>

#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Triggers/TriggerData.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

// A trigger that fires when a quest gets into a state. So one quest can begin when another is done.
struct QuestTrigger : TriggerDescription {
  std::string Quest;
  std::string QuestState;  // the id of the state, such as "complete"; with an unknown id it never fires

  std::unique_ptr<TriggerData> Build(IUser& user) const override;

  static void DeclareFields(Fields<QuestTrigger> fields);
};

// Watches a quest of one player, and fires when the quest gets into the state that the trigger names.
struct QuestTriggerData : TriggerData {
  QuestTriggerData(IUser& user, const QuestTrigger& trigger) : TriggerData(user, trigger), Trigger(trigger) {}

  const QuestTrigger& Trigger;

  void Attach() override;
  void Detach() override { _observer.Deactivate(); }
  bool Check() override { return Quest().State().Id() == Trigger.QuestState; }

 private:
  // Finds the quest at the first call. This can't be done in the constructor, because triggers are created together
  // with the quests.
  QuestData& Quest();

  QuestData* _quest = nullptr;
  Observer _observer;
};

}  // namespace Zendrik::Shared
