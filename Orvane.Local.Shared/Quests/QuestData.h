#pragma once

#include <memory>
#include <vector>

#include "Orvane.Local.Shared/Quests/QuestDescription.h"
#include "Orvane.Local.Shared/Quests/QuestStates.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Triggers/TriggerData.h"

namespace Zendrik::Shared {

// A quest moves through its states when its triggers fire, or when a reward says so. An inactive one listens to its
// activate trigger, an active one to the other three, and any other to nothing.
struct QuestData : CompositeData {
  QuestData(IUser& user, const QuestDescription& description);

  const QuestDescription& Description;
  ReferenceData<QuestStateDescription> StateReferenceData{*this, "state", QuestStateDescription::Enum()};
  const std::unique_ptr<TriggerData> ActivateTrigger;
  const std::unique_ptr<TriggerData> CompleteTrigger;
  const std::unique_ptr<TriggerData> RewardTrigger;
  const std::unique_ptr<TriggerData> FailTrigger;

  // It is done, by its trigger or by a reward.
  Framework::Event<> OnDone;
  // Before and after it pays: as it gets done, or else when it is claimed.
  Framework::Event<QuestData&> OnBeforeCompleted;
  Framework::Event<QuestData&, const SharedAwardResult&> OnComplete;
  // The reward trigger has paid.
  Framework::Event<QuestData&, const SharedAwardResult&> OnAward;

  // Inactive until another is stored.
  const QuestStateDescription& State() const;
  bool Is(const QuestStateDescription& state) const { return &State() == &state; }

  void Attach();
  void Detach();

  // None of these asks which state the quest is in: the requirement of the action does.
  void Activate();
  void Deactivate();
  void Complete();
  // Only of a claimable quest.
  void Claim();
  void Fail();

 private:
  template <void (QuestData::*Handler)()>
  bool Listen(TriggerData& trigger);
  void AwardReward();
  void AwardCompleteReward();

  IUser& _user;
  std::vector<Framework::Subscription> _firings;
  unsigned _detachCount = 0;
};

}  // namespace Zendrik::Shared
