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

const Engine::ServiceGroup services("CounterRewardPriority", [](Engine::ScopeBuilder&) {
  const auto* const asset = Engine::Assets::Current().LoadForGood("CounterRewardPriorityConfig");
  if (const auto* const config = dynamic_cast<const CounterRewardPriorityConfig*>(asset)) Setup(*config);
});

std::map<std::string, std::size_t, std::less<>> CounterPriority;

auto RankOf(const ItemStashReward& item) {
  const auto listed =
      item.ViewType == RewardViewType::Counter ? CounterPriority.find(item.Id()) : CounterPriority.end();
  return std::tuple(item.ViewType, listed != CounterPriority.end() ? listed->second : 0, item.Id());
}

}  // namespace

void Setup(const CounterRewardPriorityConfig& counterRewardPriorityConfig) {
  CounterPriority.clear();
  for (const std::string& id : counterRewardPriorityConfig.CounterOrder) {
    if (!CounterPriority.emplace(id, CounterPriority.size()).second) throw Framework::DuplicateKeyError();
  }
}

void Sort(StashItems& stash) {
  std::ranges::sort(stash, {}, RankOf);
}

std::vector<RewardParentType> GetParentForItems(const StashItems& stash) {
  using enum RewardParentType;
  std::set<RewardViewType> kinds;
  for (const ItemStashReward& item : stash) kinds.insert(item.ViewType);
  if (kinds.size() != 1 && kinds.size() != 2) return std::vector(stash.size(), None);

  const bool packsLead = kinds.size() == 2 && stash.front().ViewType == RewardViewType::Pack;
  std::vector parents = packsLead ? std::vector{Counter, Uniq} : std::vector{Uniq, Counter};
  parents.resize(stash.size(), Packs);
  return parents;
}

}  // namespace Zendrik::Game::SortingRewardStashUtility
