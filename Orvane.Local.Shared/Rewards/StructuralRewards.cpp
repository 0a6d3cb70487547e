/*
 * Carries out the rewards that contain other rewards: all of a list, one reward several times, one
 * of two, or one picked by number. Award passes the same user down the tree, so each inner reward
 * sees what the earlier ones changed, and the results form a tree of the same shape. ForEachChild
 * and CollectInfluences go down the same tree without awarding anything.
 */
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"

#include <fmt/format.h>

namespace Zendrik::Shared {

AwardResult CompositeReward::Award(IUser& user) const {
  auto result = std::make_unique<Result>();
  result->Results.reserve(Rewards.size());
  // The result at position i belongs to the reward at position i.
  for (const RewardPointer& reward : Rewards) result->Results.push_back(reward->Award(user));
  return result;
}

void CompositeReward::CollectInfluences(IUser& user, Influences& influences) const {
  for (const RewardPointer& reward : Rewards) reward->CollectInfluences(user, influences);
}

void CompositeReward::ForEachChild(FunctionRef<void(const Reward&)> visit) const {
  for (const RewardPointer& reward : Rewards) visit(*reward);
}

void CompositeReward::DeclareFields(Fields<CompositeReward> fields) {
  fields("rewards", &CompositeReward::Rewards);
}

AwardResult RepeatedReward::Award(IUser& user) const {
  // The amount is read once, before the loop, so awards that change it don't alter the number of
  // repetitions.
  const auto count = static_cast<std::int32_t>(Amount->GetLong(user));
  if (count < 0) throw Framework::ArgumentError("Size can't be negative");
  auto result = std::make_unique<Result>();
  for (int i = 0; i < count; ++i) result->Results.push_back(Reward->Award(user));
  return result;
}

void RepeatedReward::DeclareFields(Fields<RepeatedReward> fields) {
  fields("amount", &RepeatedReward::Amount);
  fields("reward", &RepeatedReward::Reward);
}

AwardResult RequirementReward::Award(IUser& user) const {
  auto result = std::make_unique<Result>();
  // The check has to come before the award, which may itself change what the requirement looks at.
  result->RequirementResult = Requirement->Check(user);
  const RewardPointer& reward = result->RequirementResult.IsRight() ? TrueReward : FalseReward;
  result->InnerAwardResult = reward->Award(user);
  return result;
}

// Both branches are included, because the requirement may turn out differently later.
void RequirementReward::CollectInfluences(IUser& user, Influences& influences) const {
  Requirement->CollectInfluences(user, influences);
  TrueReward->CollectInfluences(user, influences);
  FalseReward->CollectInfluences(user, influences);
}

void RequirementReward::ForEachChild(FunctionRef<void(const Reward&)> visit) const {
  visit(*TrueReward);
  visit(*FalseReward);
}

void RequirementReward::DeclareFields(Fields<RequirementReward> fields) {
  fields("requirement", &RequirementReward::Requirement);
  fields("true_reward", &RequirementReward::TrueReward);
  // Without this default, a missing false_reward would leave a null pointer, which the methods
  // above dereference.
  fields("false_reward", &RequirementReward::FalseReward, Empty());
}

AwardResult SelectorReward::Award(IUser& user) const {
  const std::int64_t index = Selector->GetLong(user);
  // With three rewards, 0 to 2 are valid and 3 throws.
  if (index < 0 || index >= std::ssize(Rewards)) {
    throw Framework::ArgumentError(fmt::format("Invalid amount: {0}, rewards count: {1}", index, Rewards.size()));
  }
  return Rewards[static_cast<std::size_t>(index)]->Award(user);
}

void SelectorReward::CollectInfluences(IUser& user, Influences& influences) const {
  Selector->CollectInfluences(user, influences);
  for (const RewardPointer& reward : Rewards) reward->CollectInfluences(user, influences);
}

void SelectorReward::ForEachChild(FunctionRef<void(const Reward&)> visit) const {
  for (const RewardPointer& reward : Rewards) visit(*reward);
}

void SelectorReward::DeclareFields(Fields<SelectorReward> fields) {
  fields("selector", &SelectorReward::Selector);
  fields("rewards", &SelectorReward::Rewards);
}

}  // namespace Zendrik::Shared
