#include "Orvane.Local.Shared/Quests/QuestData.h"

#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Quests/QuestDescription.h"
#include "Orvane.Local.Shared/Quests/QuestStates.h"
#include "Orvane.Local.Shared/Triggers/TriggerData.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

QuestData::QuestData(IUser& user, const QuestDescription& description)
    : Description(description),
      ActivateTrigger(description.ActivateTrigger->Build(user)),
      CompleteTrigger(description.CompleteTrigger->Build(user)),
      RewardTrigger(description.RewardTrigger->Build(user)),
      FailTrigger(description.FailTrigger->Build(user)),
      _user(user) {
  Add("activate_trigger", *ActivateTrigger);
  Add("complete_trigger", *CompleteTrigger);
  Add("reward_trigger", *RewardTrigger);
  Add("fail_trigger", *FailTrigger);
}

const QuestStateDescription& QuestData::State() const {
  const QuestStateDescription* const state = StateReferenceData.Value();
  return state ? *state : QuestStateDescription::Enum().Inactive;
}

// The trigger may fire before its Attach returns. If `Handler` then changes the quest's state, this returns false,
// because the quest's other triggers don't matter any more.
template <void (QuestData::*Handler)()>
bool QuestData::Listen(TriggerData& trigger) {
  const unsigned oldDetachCount = _detachCount;
  _fireSubscriptions.push_back(trigger.Fire.Listen(
      {this, [](void* quest, IUser&, const TriggerDescription&) { (static_cast<QuestData*>(quest)->*Handler)(); }}));
  trigger.Attach();
  return _detachCount == oldDetachCount;  // each change of the state begins with Detach, which raises this
}

void QuestData::Attach() {
  const Nesting nesting(Description);  // throws an error if quests begin each other in a circle
  _fireSubscriptions.clear();
  if (Is(QuestStateDescription::Enum().Inactive)) {
    Listen<&QuestData::Activate>(*ActivateTrigger);
  } else if (Is(QuestStateDescription::Enum().Active)) {
    // If a trigger changes the state at once, the others don't matter any more.
    if (!Listen<&QuestData::Complete>(*CompleteTrigger)) return;
    if (!Listen<&QuestData::AwardReward>(*RewardTrigger)) return;
    Listen<&QuestData::Fail>(*FailTrigger);
  }
}

// The triggers no longer count. This is called before each change of the quest's state, and when the player leaves.
void QuestData::Detach() {
  // A trigger may fire as soon as Listen attaches it. The handler then calls this, and Listen finds the count raised.
  ++_detachCount;
  _fireSubscriptions.clear();
  CompleteTrigger->Detach();
  RewardTrigger->Detach();
  FailTrigger->Detach();
  ActivateTrigger->Detach();
}

// Lets the quest begin from the start. Its triggers say when the player has done it, or failed.
void QuestData::Activate() {
  Detach();  // stops the triggers, so that none of them fires while this changes them
  CompleteTrigger->Reset();
  RewardTrigger->Reset();
  FailTrigger->Reset();
  StateReferenceData.SetValue(&QuestStateDescription::Enum().Active);
  Attach();
}

// The quest can begin again when its ActivateTrigger fires.
void QuestData::Deactivate() {
  Detach();
  ActivateTrigger->Reset();
  StateReferenceData.SetValue(&QuestStateDescription::Enum().Inactive);
  Attach();
}

void QuestData::Complete() {
  Detach();
  if (!Description.Claimable) AwardCompleteReward();
  StateReferenceData.SetValue(&QuestStateDescription::Enum().Complete);
  OnDone.Raise();
}

void QuestData::Claim() {
  if (!Description.Claimable) return;
  AwardCompleteReward();
  StateReferenceData.SetValue(&QuestStateDescription::Enum().Claimed);
}

void QuestData::Fail() {
  Detach();
  StateReferenceData.SetValue(&QuestStateDescription::Enum().Failed);
}

// Called each time the RewardTrigger fires.
void QuestData::AwardReward() {
  const Nesting nesting(Description);  // throws an error if the rewards of quests lead to each other in a circle
  OnAward.Raise(*this, Description.Reward->Award(_user));
}

void QuestData::AwardCompleteReward() {
  const Nesting nesting(Description);  // throws an error if the rewards of quests lead to each other in a circle
  OnBeforeCompleted.Raise(*this);
  OnComplete.Raise(*this, Description.CompleteReward->Award(_user));
}

}  // namespace Zendrik::Shared
