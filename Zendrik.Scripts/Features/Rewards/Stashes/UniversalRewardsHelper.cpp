/*
 * Picks out of an award the results that reward screens can show, first by their C++ type and
 * then, for counters and packs, by a fixed list of ids. The stashes call these functions and turn
 * each result into an item. Nothing is added up or sorted here: StashExtensions merges equal
 * counters and packs, and SortingRewardStashUtility sets the order. Most functions return pointers
 * into the award, so these must not be used after it is destroyed.
 */
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"

#include <algorithm>

#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Base/BaseRewards.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"

namespace Zendrik::Game::UniversalRewardsHelper {
namespace {

using CounterResult = Shared::CounterReward::Result;

// Actions can change many counters. Reward screens only show these: after a completed collection of cards, after a raid
// or a meeting with another survivor, and after a building was finished.
constexpr std::string_view CollectionRewardCounters[] = {"supply", "energy"};
// Also used for meetings with other survivors and in GetCountersRewards, so a change here affects
// all three.
constexpr std::string_view RaidRewardCounters[] = {"supply", "energy", "daily_quests_points"};
constexpr std::string_view BuildingRewardCounters[] = {"supply", "energy", "daily_quests_points"};
constexpr std::string_view AfkLevelCounters[] = {"afk_rewards_level"};  // the level of the mine

// Compares whole ids, so "supply" doesn't match an id that only begins with it.
bool IsAmong(std::span<const std::string_view> ids, std::string_view id) {
  return std::ranges::find(ids, id) != ids.end();
}

}  // namespace

Counters GetCountersByFilter(const IAwardResult& reward, std::span<const std::string_view> filter) {
  Counters counters = Shared::GetOfType<CounterResult>(reward);
  // Removes only pointers, not parts of the award. The rest keep the award's order, whatever the
  // order in `filter`: energy, daily_quests_points, supply becomes energy, supply with
  // CollectionRewardCounters.
  std::erase_if(counters, [&](const CounterResult* result) { return !IsAmong(filter, result->Counter.Id()); });
  return counters;
}

Counters GetCollectionUniversalRewards(const IAwardResult& reward) {
  return GetCountersByFilter(reward, CollectionRewardCounters);
}

Counters GetRaidUniversalRewards(const IAwardResult& reward) {
  return GetCountersByFilter(reward, RaidRewardCounters);
}

Counters GetPvpUniversalRewards(const IAwardResult& reward) {
  return GetCountersByFilter(reward, RaidRewardCounters);
}

Counters GetBuildingUniversalRewards(const IAwardResult& reward) {
  return GetCountersByFilter(reward, BuildingRewardCounters);
}

std::vector<const Shared::CollectionItemsPackReward::Result*> GetCollectionPackRewards(const IAwardResult& reward) {
  auto packs = Shared::GetOfType<Shared::CollectionItemsPackReward::Result>(reward);
  // BaseRewardStash still remembers the packs that are dropped here, as it reads them from the
  // award itself.
  std::erase_if(packs, [](const auto* result) { return !IsPackCollectionId(result->Pack.Id()); });
  return packs;
}

std::vector<const Shared::MiniEventReward::Result*> GetMiniEventRewards(const IAwardResult& reward) {
  // Not filtered by the type of event: AddMiniEventToStash does that later, when it knows the
  // event's description.
  return Shared::GetOfType<Shared::MiniEventReward::Result>(reward);
}

// The people of the base have given the player these counters.
std::vector<std::pair<std::string, std::int64_t>> GetCountersRewards(const IAwardResult& reward) {
  std::vector<std::pair<std::string, std::int64_t>> amounts;
  for (const auto* result : Shared::GetOfType<Shared::CollectionNpcsAllReward::Result>(reward)) {
    for (const auto& [id, amount] : result->CounterAmounts) {
      const bool isShown = IsAmong(RaidRewardCounters, id);  // the same counters are shown after a raid
      // Results aren't merged: two that give 10 and 5 supply yield two pairs, not one with 15.
      if (isShown) amounts.emplace_back(id, amount);
    }
  }
  return amounts;
}

bool HaveAfkLevelUpRewardCounter(const IAwardResult& buildingReward) {
  // Only the presence of the counter matters, not by how much it has changed.
  return !GetCountersByFilter(buildingReward, AfkLevelCounters).empty();
}

bool IsPackCollectionId(std::string_view id) {
  return IsAmong(CollectionPackCards, id);
}

}  // namespace Zendrik::Game::UniversalRewardsHelper
