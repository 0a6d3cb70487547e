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

// The ranks of the counters, by their ids. Reward screens show the counter with the rank 0 first.
std::map<std::string, std::size_t, std::less<>> CounterPriority;

// Reward screens list counters, such as energy and supplies, in a fixed order. This reads it from a JSON file when the
// game starts.
const Engine::ServiceGroup services("CounterRewardPriority", [](Engine::ScopeBuilder&) {
  const auto* const asset = Engine::Assets::Current().LoadForGood("CounterRewardPriorityConfig");
  if (const auto* const config = dynamic_cast<const CounterRewardPriorityConfig*>(asset)) Setup(*config);
});

auto SortKeyOf(const ItemStashReward& item) {
  std::size_t counterRank = 0;  // also for a counter that isn't listed
  if (item.ViewType == RewardViewType::Counter) {
    const auto listed = CounterPriority.find(item.Id());
    if (listed != CounterPriority.end()) counterRank = listed->second;
  }
  return std::tuple(item.ViewType, counterRank, item.Id());
}

// The first item gets the first row, the second item the second row, and all others share the third row.
std::vector<RewardParentType> FillRowsInTurn(std::size_t itemCount) {
  std::vector rows{RewardParentType::Uniq, RewardParentType::Counter};
  rows.resize(itemCount, RewardParentType::Packs);
  return rows;
}

}  // namespace

// A reward lists its counters, such as energy, in this order.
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

// Returns in which row of a reward screen each item is shown. None means the row for its kind.
std::vector<RewardParentType> GetParentForItems(const StashItems& stash) {
  if (stash.empty()) return {};
  std::set<RewardViewType> kinds;
  for (const ItemStashReward& item : stash) kinds.insert(item.ViewType);
  const bool hasAllKinds = kinds.size() == 3;
  if (hasAllKinds) return std::vector(stash.size(), RewardParentType::None);

  // A kind is missing, so its row would stay empty. Therefore, the first item gets the first row, the second item the
  // second row, and all others share the third row.
  std::vector<RewardParentType> rows = FillRowsInTurn(stash.size());

  // Packs belong below other items. A sorted stash lists them last, but this one may not be sorted. So if the first
  // item is a pack, it changes places with the second one. If that is a pack too, this does no harm.
  const bool isMixed = kinds.size() == 2;
  const bool beginsWithPack = stash.front().ViewType == RewardViewType::Pack;
  if (isMixed && beginsWithPack) std::swap(rows[0], rows[1]);
  return rows;
}

}  // namespace Zendrik::Game::SortingRewardStashUtility
