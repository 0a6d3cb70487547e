#include "Orvane.Local.Shared/Quests/QuestTrigger.h"

#include <memory>

#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Triggers/TriggerData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

std::unique_ptr<TriggerData> QuestTrigger::Build(IUser& user) const {
  return std::make_unique<QuestTriggerData>(user, *this);
}

void QuestTrigger::DeclareFields(Fields<QuestTrigger> fields) {
  fields("quest", &QuestTrigger::Quest);
  fields("state", &QuestTrigger::QuestState);
}

// The constructor can't look the quest up yet, because triggers are created together with the quests.
QuestData& QuestTriggerData::Quest() {
  if (!_quest) {
    _quest = &User.GetQuest(Trigger.Quest);
    _observer.AddDependedData(_quest->StateReferenceData);
    _observer.OnUpdated.Subscribe(Framework::On<&QuestTriggerData::FireIfMet>(this));
  }
  return *_quest;
}

void QuestTriggerData::Attach() {
  Quest();               // prepares the observer
  _observer.Activate();  // fires at once if the quest is already in this state
}

}  // namespace Zendrik::Shared
