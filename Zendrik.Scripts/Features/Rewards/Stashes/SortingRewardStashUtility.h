#pragma once

#include <string>
#include <vector>

#include "Zendrik.Scripts/Features/Rewards/Stashes/ItemStashReward.h"

namespace Zendrik::Game {

struct CounterRewardPriorityConfig : DataAsset {
  // A counter that is not listed ranks with the first.
  std::vector<std::string> CounterOrder{"energy", "supply"};

  static constexpr Members<&CounterRewardPriorityConfig::CounterOrder> DeclareFields;
};

// The rows of a reward screen. None leaves an item to the row of its kind.
enum class RewardParentType { None, Uniq, Counter, Packs };

namespace SortingRewardStashUtility {

// The root scope calls it with the asset of that name. Throws for a counter that is listed twice.
void Setup(const CounterRewardPriorityConfig& counterRewardPriorityConfig);

// Events, counters by their priority, packs; equals by their ids.
void Sort(StashItems& stash);
// A row for each item. With one or two kinds, the first two items each have a row to themselves.
std::vector<RewardParentType> GetParentForItems(const StashItems& stash);

}  // namespace SortingRewardStashUtility
}  // namespace Zendrik::Game
