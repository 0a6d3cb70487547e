#pragma once

#include <string>
#include <vector>

#include "Zendrik.Scripts/Features/Rewards/Stashes/ItemStashReward.h"

namespace Zendrik::Game {

struct CounterRewardPriorityConfig : DataAsset {
  // The ids of the counters, in the order in which they are shown.
  std::vector<std::string> CounterOrder{"energy", "supply"};

  static constexpr Members<&CounterRewardPriorityConfig::CounterOrder> DeclareFields;
};

// The rows of a reward screen. None means that the item goes to the usual row for its kind.
enum class RewardParentType { None, Uniq, Counter, Packs };

namespace SortingRewardStashUtility {

// Called once when the game starts. Throws a DuplicateKeyError if a counter is listed twice.
void Setup(const CounterRewardPriorityConfig& counterRewardPriorityConfig);

// Sorts the items: first events, then counters by their rank, then packs, and otherwise by their ids.
void Sort(StashItems& stash);
// Returns the row of the screen for each item. If there are events, counters and packs, each of these kinds has its
// usual row. Otherwise, one of the three rows would stay empty, so the items are shared out among all rows.
std::vector<RewardParentType> GetParentForItems(const StashItems& stash);

}  // namespace SortingRewardStashUtility
}  // namespace Zendrik::Game
