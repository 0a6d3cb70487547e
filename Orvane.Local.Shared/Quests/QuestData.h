#pragma once

#include <memory>
#include <vector>

#include "Orvane.Local.Shared/Quests/QuestDescription.h"
#include "Orvane.Local.Shared/Quests/QuestStates.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Triggers/TriggerData.h"

namespace Zendrik::Shared {

// The player's record of a quest. Its state changes when one of its triggers fires, or when a reward changes it. The
// ActivateTrigger only counts while the quest is inactive, and the three others only while it is active.
struct QuestData : CompositeData {
  QuestData(IUser& user, const QuestDescription& description);

  const QuestDescription& Description;
  ReferenceData<QuestStateDescription> StateReferenceData{*this, "state", QuestStateDescription::Enum()};
  const std::unique_ptr<TriggerData> ActivateTrigger;
  const std::unique_ptr<TriggerData> CompleteTrigger;
  const std::unique_ptr<TriggerData> RewardTrigger;
  const std::unique_ptr<TriggerData> FailTrigger;

  Framework::Event<> OnDone;
  // Raised just before and just after the player gets the CompleteReward.
  Framework::Event<QuestData&> OnBeforeCompleted;
  Framework::Event<QuestData&, const SharedAwardResult&> OnComplete;
  // Raised when the RewardTrigger has fired and the player has got the Reward.
  Framework::Event<QuestData&, const SharedAwardResult&> OnAward;

  // Inactive for a quest that has never changed its state.
  const QuestStateDescription& State() const;
  bool Is(const QuestStateDescription& state) const { return &State() == &state; }

  // The triggers only count between Attach and Detach, which are called when the player enters and leaves the game.
  void Attach();
  void Detach();

  // These functions don't check the current state. The actions that use them have requirements for that.
  void Activate();
  void Deactivate();
  void Complete();
  // Does nothing if the quest isn't claimable.
  void Claim();
  void Fail();

 private:
  template <void (QuestData::*Handler)()>
  bool Listen(TriggerData& trigger);
  void AwardReward();
  void AwardCompleteReward();

  IUser& _user;
  std::vector<Framework::Subscription> _fireSubscriptions;
  unsigned _detachCount = 0;
};

}  // namespace Zendrik::Shared
