#pragma once

#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/LiveEvents/EventRewards.h"

// Functions that find those parts of an award that a reward screen shows. They return pointers into the award, in the
// order in which it contains the parts. If the award contains a counter several times, the result contains this counter
// several times too.
namespace Zendrik::Game::UniversalRewardsHelper {

using Shared::IAwardResult;
using Counters = std::vector<const Shared::CounterReward::Result*>;

// The ids of the packs of cards that reward screens show.
inline constexpr std::string_view CollectionPackCards[] = {"collection_items_pack_t1", "collection_items_pack_t2",
                                                           "collection_items_pack_t3", "collection_items_pack_t4",
                                                           "collection_items_pack_t5", "collection_items_pack_t6"};

Counters GetCountersByFilter(const IAwardResult& reward, std::span<const std::string_view> filter);
// These return the counters that a reward screen shows after a completed collection of cards, a raid, a meeting with
// another survivor, or a finished building.
Counters GetCollectionUniversalRewards(const IAwardResult& reward);
Counters GetRaidUniversalRewards(const IAwardResult& reward);
Counters GetPvpUniversalRewards(const IAwardResult& reward);
Counters GetBuildingUniversalRewards(const IAwardResult& reward);

std::vector<const Shared::CollectionItemsPackReward::Result*> GetCollectionPackRewards(const IAwardResult& reward);
std::vector<const Shared::MiniEventReward::Result*> GetMiniEventRewards(const IAwardResult& reward);
// Returns what the people of the base have given the player: pairs of a counter's id and an amount.
std::vector<std::pair<std::string, std::int64_t>> GetCountersRewards(const IAwardResult& reward);

// Returns whether the award for a building raises the level of the mine, as that for a finished stage does.
bool HaveAfkLevelUpRewardCounter(const IAwardResult& buildingReward);
// Returns whether reward screens show the pack with this id.
bool IsPackCollectionId(std::string_view id);

}  // namespace Zendrik::Game::UniversalRewardsHelper
