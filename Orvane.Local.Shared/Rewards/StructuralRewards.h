#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// Rewards that consist of other rewards, and decide which of these the player gets, and how often.
namespace Zendrik::Shared {

// Changes nothing.
struct EmptyReward final : Singleton<EmptyReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser&) const override { return Result::Instance(); }
};

// In the configuration, this is written as a list: [{"counter": ["supply", 100]}, {"counter": ["energy", 1]}].
struct CompositeReward final : Reward {
  struct Result : ListAwardResult {};

  explicit CompositeReward(std::vector<RewardPointer> rewards = {}) : Rewards(std::move(rewards)) {}

  std::vector<RewardPointer> Rewards;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Reward&)> visit) const override;
  static void DeclareFields(Fields<CompositeReward> fields);
};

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
    Shared::RequirementResult RequirementResult;  // says whether the requirement was met, and otherwise why not
  };

  RequirementPointer Requirement;
  RewardPointer TrueReward;
  RewardPointer FalseReward;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Reward&)> visit) const override;
  static void DeclareFields(Fields<RequirementReward> fields);
};

// Awards one reward from a list. The selector is its position: {"selector_reward": ["daily_reward", [...]]} gives the
// player the gift of the current day. Throws an ArgumentError if the list has no such position.
struct SelectorReward final : Reward {
  AmountPointer Selector;
  std::vector<RewardPointer> Rewards;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  void ForEachChild(FunctionRef<void(const Reward&)> visit) const override;
  static void DeclareFields(Fields<SelectorReward> fields);
};

}  // namespace Zendrik::Shared
