#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// Rewards that decide which other rewards are awarded, how often and in which order.
namespace Zendrik::Shared {

struct EmptyReward final : Singleton<EmptyReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser&) const override { return Result::Instance(); }
};

// All of them, each on the state that those before it have left.
struct CompositeReward final : Reward {
  struct Result : ListAwardResult {};

  explicit CompositeReward(std::vector<RewardPointer> rewards = {}) : Rewards(std::move(rewards)) {}

  std::vector<RewardPointer> Rewards;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Reward&)> visit) const override;
  static void DeclareFields(Fields<CompositeReward> fields);
};

// Names no influences.
struct RepeatedReward final : Reward {
  struct Result : ListAwardResult {};

  AmountPointer Amount;
  RewardPointer Reward;

  AwardResult Award(IUser& user) const override;
  void ForEachChild(FunctionRef<void(const Shared::Reward&)> visit) const override { visit(*Reward); }
  static void DeclareFields(Fields<RepeatedReward> fields);
};

struct RequirementReward final : Reward {
  struct Result : NestedAwardResult {
    Shared::RequirementResult RequirementResult;
  };

  RequirementPointer Requirement;
  RewardPointer TrueReward;
  RewardPointer FalseReward;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Reward&)> visit) const override;
  static void DeclareFields(Fields<RequirementReward> fields);
};

// Its result is that of the chosen reward. A selector outside the list throws an ArgumentError.
struct SelectorReward final : Reward {
  AmountPointer Selector;
  std::vector<RewardPointer> Rewards;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Reward&)> visit) const override;
  static void DeclareFields(Fields<SelectorReward> fields);
};

}  // namespace Zendrik::Shared
