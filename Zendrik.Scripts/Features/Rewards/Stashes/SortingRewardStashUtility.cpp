#include "Zendrik.Scripts/Features/Rewards/Stashes/SortingRewardStashUtility.h"

#include <algorithm>
#include <map>
#include <set>
#include <tuple>

#include "Engine/Content/Assets.h"
#include "Engine/Scopes/Scope.h"

namespace Zendrik::Game::SortingRewardStashUtility {
namespace {

const Engine::Register<CounterRewardPriorityConfig> classes;

// This function runs once when the game starts, and reads from a JSON file in which order the counters are shown.
const Engine::ServiceGroup services("CounterRewardPriority", [](Engine::ScopeBuilder&) {
  const auto* const asset = Engine::Assets::Current().LoadForGood("CounterRewardPriorityConfig");
  if (const auto* const config = dynamic_cast<const CounterRewardPriorityConfig*>(asset)) Setup(*config);
});

// The ranks of the counters, by their ids. The counter with the rank 0 is shown first.
std::map<std::string, std::size_t, std::less<>> CounterPriority;

// Returns what an item is sorted by: first its kind, then the rank of its counter, and then its id.
auto SortKeyOf(const ItemStashReward& item) {
  std::size_t counterRank = 0;  // also for a counter that isn't listed
  if (item.ViewType == RewardViewType::Counter) {
    const auto listed = CounterPriority.find(item.Id());
    if (listed != CounterPriority.end()) counterRank = listed->second;
  }
  return std::tuple(item.ViewType, counterRank, item.Id());
}

}  // namespace

// Called once when the game starts. Gives the counters their ranks, in the order of the configuration. Reward screens
// show the counter with the lowest rank first.
void Setup(const CounterRewardPriorityConfig& counterRewardPriorityConfig) {
  CounterPriority.clear();
  for (const std::string& id : counterRewardPriorityConfig.CounterOrder) {
    const std::size_t rank = CounterPriority.size();
    const bool isNew = CounterPriority.emplace(id, rank).second;
    if (!isNew) throw Framework::DuplicateKeyError();
  }
}

void Sort(StashItems& stash) {
  std::ranges::sort(stash, {}, SortKeyOf);
}

// Returns the row of a reward screen in which each item is shown. There are three kinds of items (events, counters and
// packs), and a row for each kind: Uniq, Counter and Packs.
std::vector<RewardParentType> GetParentForItems(const StashItems& stash) {
  using enum RewardParentType;
  std::set<RewardViewType> kinds;
  for (const ItemStashReward& item : stash) kinds.insert(item.ViewType);

  // If there are items of all kinds, each item is shown in the usual row of its kind. None stands for this row.
  const bool hasAllKinds = kinds.size() == 3;
  if (stash.empty() || hasAllKinds) return std::vector(stash.size(), None);

  // Otherwise, the row of the missing kind would stay empty. So an item's place in the list decides, and not its kind:
  // the first item is alone in the first row, the second item in the second row, and all others share the third row.
  std::vector rows{Uniq, Counter};
  rows.resize(stash.size(), Packs);

  // The first two items change their rows if the list begins with a pack and also has items of another kind. This only
  // happens in an unsorted list, because Sort puts packs at the end.
  const bool beginsWithPack = kinds.size() == 2 && stash.front().ViewType == RewardViewType::Pack;
  if (beginsWithPack) std::swap(rows[0], rows[1]);
  return rows;
}

}  // namespace Zendrik::Game::SortingRewardStashUtility
