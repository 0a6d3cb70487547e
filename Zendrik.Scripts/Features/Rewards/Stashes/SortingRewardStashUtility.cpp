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

// Runs once when the game starts: reads the ranks of the counters from a JSON file.
const Engine::ServiceGroup services("CounterRewardPriority", [](Engine::ScopeBuilder&) {
  const auto* const asset = Engine::Assets::Current().LoadForGood("CounterRewardPriorityConfig");
  if (const auto* const config = dynamic_cast<const CounterRewardPriorityConfig*>(asset)) Setup(*config);
});

// Returns what an item on a reward screen is sorted by: first its kind (event, counter or pack), then the rank of its
// counter, and then its id.
auto SortKeyOf(const ItemStashReward& item) {
  std::size_t counterRank = 0;  // also for a counter that isn't listed
  if (item.ViewType == RewardViewType::Counter) {
    const auto listed = CounterPriority.find(item.Id());
    if (listed != CounterPriority.end()) counterRank = listed->second;
  }
  return std::tuple(item.ViewType, counterRank, item.Id());
}

// Fills the three rows of a reward screen in turn, whatever the items are: the first item gets the first row (Uniq),
// the second item the second row (Counter), and all others share the third row (Packs). Returns the row of each item.
std::vector<RewardParentType> FillRowsInTurn(std::size_t itemCount) {
  std::vector rows{RewardParentType::Uniq, RewardParentType::Counter};
  rows.resize(itemCount, RewardParentType::Packs);
  return rows;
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

// Returns for each item in which row of a reward screen it is shown. There are three kinds of items (events, counters
// and packs of cards), and a row for each kind. The result None means that the item is shown in the row for its kind.
std::vector<RewardParentType> GetParentForItems(const StashItems& stash) {
  if (stash.empty()) return {};
  std::set<RewardViewType> kinds;
  for (const ItemStashReward& item : stash) kinds.insert(item.ViewType);
  const bool hasAllKinds = kinds.size() == 3;
  if (hasAllKinds) return std::vector(stash.size(), RewardParentType::None);

  // A kind is missing, so its row would stay empty. Therefore, fill the rows in turn, whatever the items are.
  std::vector<RewardParentType> rows = FillRowsInTurn(stash.size());

  // Packs belong below other items. So if the first item is a pack, and there are other items too, the pack gets the
  // second row, and the second item the first row.
  const bool isMixed = kinds.size() == 2;
  const bool beginsWithPack = stash.front().ViewType == RewardViewType::Pack;
  if (isMixed && beginsWithPack) std::swap(rows[0], rows[1]);
  return rows;
}

}  // namespace Zendrik::Game::SortingRewardStashUtility
