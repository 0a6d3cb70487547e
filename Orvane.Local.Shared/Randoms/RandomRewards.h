#pragma once

#include "Orvane.Local.Shared/Randoms/RandomEntry.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// Random is the id of the player's random stream from which these rewards draw.
namespace Zendrik::Shared {

// Gives the player a reward with a probability from 0 to 1. Here, they get a mine, which is a trap for raiders, in 40 %
// of the cases: {"probability": {"random": "mines", "probability": 0.4, "reward": {"counter": ["mine", 1]}}}
struct ProbabilityReward final : Reward {
  struct Result : NestedAwardResult {
    Result(bool success, AwardResult inner) : NestedAwardResult(std::move(inner)), Success(success) {}

    bool Success;  // the player has got the reward
  };

  std::string Random;
  float Probability = 0;
  RewardPointer Reward;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override {
    Reward->CollectInfluences(user, influences);
  }
  void ForEachChild(FunctionRef<void(const Shared::Reward&)> visit) const override { visit(*Reward); }
  static void DeclareFields(Fields<ProbabilityReward> fields);
};

// A reward with twice the weight of another is twice as likely.
template <class Entry>
struct WeightedReward : Reward {
  struct Result : NestedAwardResult {
    using NestedAwardResult::NestedAwardResult;
  };

  std::string Random;
  std::vector<Entry> Rewards;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Reward&)> visit) const override;
  static void DeclareFields(Fields<WeightedReward> fields);
};
extern template struct WeightedReward<RandomEntry<RewardPointer>>;
extern template struct WeightedReward<RandomEntryWeight<RewardPointer>>;
extern template struct WeightedReward<RequirementRandomEntry<RewardPointer>>;

// The weights are fixed numbers.
struct RandomWeightReward final : WeightedReward<RandomEntry<RewardPointer>> {};

// The weights are amounts, so they can depend on the player.
struct RandomAmountWeightReward final : WeightedReward<RandomEntryWeight<RewardPointer>> {};

// Only rewards can be drawn whose requirement the player meets.
struct RequirementRandomWeightReward final : WeightedReward<RequirementRandomEntry<RewardPointer>> {};

}  // namespace Zendrik::Shared
