#include "Orvane.Local.Shared/Rewards/Reward.h"

#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"

namespace Zendrik::Shared {

void ListAwardResult::ForEachChild(FunctionRef<void(const IAwardResult&)> visit) const {
  for (const AwardResult& result : Results) {
    if (result) visit(*result);
  }
}

void NestedAwardResult::ForEachChild(FunctionRef<void(const IAwardResult&)> visit) const {
  if (InnerAwardResult) visit(*InnerAwardResult);
}

const RewardPointer& Reward::Empty() {
  static const RewardPointer empty = EmptyReward::Instance();
  return empty;
}

RewardPointer operator+(const RewardPointer& first, const RewardPointer& second) {
  if (!first || !second) return first ? first : second;

  // An EmptyReward changes nothing, so it can be left out.
  if (dynamic_cast<const EmptyReward*>(first.get())) return second;
  if (dynamic_cast<const EmptyReward*>(second.get())) return first;

  std::vector<RewardPointer> rewards;
  for (const RewardPointer& reward : {first, second}) {
    if (const auto* composite = dynamic_cast<const CompositeReward*>(reward.get())) {
      // This reward is a CompositeReward itself, so its parts are added one by one.
      rewards.insert(rewards.end(), composite->Rewards.begin(), composite->Rewards.end());
    } else {
      rewards.push_back(reward);
    }
  }
  return std::make_shared<CompositeReward>(std::move(rewards));
}

}  // namespace Zendrik::Shared
