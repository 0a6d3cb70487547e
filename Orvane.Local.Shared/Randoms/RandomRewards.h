#pragma once

#include "Orvane.Local.Shared/Randoms/RandomEntry.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// Rewards that draw once from the player's stream with the id Random.
namespace Zendrik::Shared {

struct ProbabilityReward final : Reward {
  struct Result : NestedAwardResult {
    Result(bool success, AwardResult inner) : NestedAwardResult(std::move(inner)), Success(success) {}

    bool Success;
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

// One of several, by weight; RandomData tells how each kind of entry is drawn.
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

struct RandomWeightReward final : WeightedReward<RandomEntry<RewardPointer>> {};
struct RandomAmountWeightReward final : WeightedReward<RandomEntryWeight<RewardPointer>> {};
struct RequirementRandomWeightReward final : WeightedReward<RequirementRandomEntry<RewardPointer>> {};

}  // namespace Zendrik::Shared
