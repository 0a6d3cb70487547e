#pragma once

#include <memory>
#include <string>

#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Triggers/TriggerData.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

// Waits for a quest to be in a state.
struct QuestTrigger : TriggerDescription {
  std::string Quest;
  std::string QuestState;  // its id; with an unknown one the trigger is never met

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
  // Looked up when first needed: the quests are still being built when their triggers are.
  QuestData& Quest();

  QuestData* _quest = nullptr;
  Observer _observer;
};

}  // namespace Zendrik::Shared
