#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Amounts/OperatorAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// The rewards of offline mining.
namespace Zendrik::Shared {

// Moves the stash's supply to the player. What the player's counter can't hold is lost.
struct ClaimStashReward : Reward {
  struct Result : IAwardResult {
    std::unique_ptr<ICounterData> Supply;  // outside of the state, for the screens that show counters
    std::int64_t SupplyCounterAmount = 0;  // what the stash held
  };

  std::string StashId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ClaimStashReward> fields);
};

// Adds to a counter up to a limit of its own; a counter above that comes down to it.
struct LimitedCounterReward : Reward {
  std::string ChangeCounterId;
  AmountPointer AddAmount;
  AmountPointer MaxValueAmount;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<LimitedCounterReward> fields);
};

// Awards with a probability that is an amount. At 0 or less, and above 1, it neither draws nor awards.
struct ProbabilityRewardAmountReward : Reward {
  // Of a miss; otherwise the result is the reward's own.
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string Random;
  AmountPointer Probability;
  RewardPointer Reward;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Shared::Reward&)> visit) const override { visit(*Reward); }
  static void DeclareFields(Fields<ProbabilityRewardAmountReward> fields);
};

// Sets a counter of the stash to an amount that is evaluated for the player.
struct SetStashCounterFromUserReward : Reward {
  std::string StashId;
  std::string CounterId;
  AmountPointer Amount;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetStashCounterFromUserReward> fields);
};

// Awards its reward to the stash in the player's place.
struct StashReward : Reward {
  std::string StashId;
  RewardPointer Reward;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<StashReward> fields);
};

// Copies counters of the player into the stash, as whole numbers.
struct SyncStashCountersReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string StashId;
  std::vector<std::string> CounterIds;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SyncStashCountersReward> fields);
};

}  // namespace Zendrik::Shared
