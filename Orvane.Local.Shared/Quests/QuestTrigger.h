#pragma once

#include <memory>
#include <string>

#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Triggers/TriggerData.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

// Fires when a quest gets into a state. So one quest can begin when another is done.
struct QuestTrigger : TriggerDescription {
  std::string Quest;
  std::string QuestState;  // the id of the state, such as "complete"; with an unknown id it never fires

  std::unique_ptr<TriggerData> Build(IUser& user) const override;

  static void DeclareFields(Fields<QuestTrigger> fields);
};

struct QuestTriggerData : TriggerData {
  QuestTriggerData(IUser& user, const QuestTrigger& trigger) : TriggerData(user, trigger), Trigger(trigger) {}

  const QuestTrigger& Trigger;

  void Attach() override;
  void Detach() override { _observer.Deactivate(); }
  bool Check() override { return Quest().State().Id() == Trigger.QuestState; }

 private:
  // Triggers are created together with the quests, so the quest is only looked up at the first call.
  QuestData& Quest();

  QuestData* _quest = nullptr;
  Observer _observer;
};

}  // namespace Zendrik::Shared
