#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Amounts/OperatorAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// The mine produces supply even while the player is away. It gathers in a stash until the player collects it.
namespace Zendrik::Shared {

// What exceeds the upper limit of the player's supply is lost.
struct ClaimStashReward : Reward {
  struct Result : IAwardResult {
    // What was in the stash. This counter only exists for the screens, and isn't a part of the player's state.
    std::unique_ptr<ICounterData> Supply;
    std::int64_t SupplyCounterAmount = 0;  // the same amount as a number
  };

  std::string StashId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ClaimStashReward> fields);
};

// If the counter is above MaxValueAmount already, it is lowered to that.
struct LimitedCounterReward : Reward {
  std::string ChangeCounterId;
  AmountPointer AddAmount;
  AmountPointer MaxValueAmount;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<LimitedCounterReward> fields);
};

// If the probability is 0 or less, or above 1, the player gets nothing, and no random number is drawn.
struct ProbabilityRewardAmountReward : Reward {
  // The result if the player gets nothing. Otherwise, Reward's own result is returned.
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string Random;
  AmountPointer Probability;
  RewardPointer Reward;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Shared::Reward&)> visit) const override { visit(*Reward); }
  static void DeclareFields(Fields<ProbabilityRewardAmountReward> fields);
};

// If the amount is a counter, it is the player's one, not the one in the stash.
struct SetStashCounterFromUserReward : Reward {
  std::string StashId;
  std::string CounterId;
  AmountPointer Amount;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetStashCounterFromUserReward> fields);
};

// Awards a reward to a stash instead of to the player. For example, supply goes to the place where the mine keeps it.
struct StashReward : Reward {
  std::string StashId;
  RewardPointer Reward;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<StashReward> fields);
};

// Copies some of the player's counters to a stash. Fractions are cut off.
struct SyncStashCountersReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string StashId;
  std::vector<std::string> CounterIds;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SyncStashCountersReward> fields);
};

}  // namespace Zendrik::Shared
