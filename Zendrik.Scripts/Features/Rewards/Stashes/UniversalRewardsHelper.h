#pragma once

#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/LiveEvents/EventRewards.h"

// Picks out of an award what a reward screen shows, in the order of the tree and without merging. The lists point into
// the award.
namespace Zendrik::Game::UniversalRewardsHelper {

using Shared::IAwardResult;
using Counters = std::vector<const Shared::CounterReward::Result*>;

// The packs that screens show.
inline constexpr std::string_view CollectionPackCards[] = {"collection_items_pack_t1", "collection_items_pack_t2",
                                                           "collection_items_pack_t3", "collection_items_pack_t4",
                                                           "collection_items_pack_t5", "collection_items_pack_t6"};

Counters GetCountersByFilter(const IAwardResult& reward, std::span<const std::string_view> filter);
Counters GetCollectionUniversalRewards(const IAwardResult& reward);
Counters GetRaidUniversalRewards(const IAwardResult& reward);
Counters GetPvpUniversalRewards(const IAwardResult& reward);
Counters GetBuildingUniversalRewards(const IAwardResult& reward);

std::vector<const Shared::CollectionItemsPackReward::Result*> GetCollectionPackRewards(const IAwardResult& reward);
std::vector<const Shared::MiniEventReward::Result*> GetMiniEventRewards(const IAwardResult& reward);
// What collecting from all the people of the base has brought, by counter.
std::vector<std::pair<std::string, std::int64_t>> GetCountersRewards(const IAwardResult& reward);

bool HaveAfkLevelUpRewardCounter(const IAwardResult& buildingReward);
bool IsPackCollectionId(std::string_view id);

}  // namespace Zendrik::Game::UniversalRewardsHelper
