#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"

#include "Orvane.Framework/Promises/Together.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/SortingRewardStashUtility.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/StashExtensions.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"

namespace Zendrik::Game {

using Framework::AllOf;
using Framework::Awaiter;
using Shared::IAwardResult;
using StashExtensions::AddCounterToStash;

// The packs of cards are also remembered, so that they can be opened later.
Awaiter<> BaseRewardStash::InitializeStash(const IAwardResult& awardResult, IIconSettings iconSettings) {
  for (const auto* pack : Shared::GetOfType<PackResults::value_type>(awardResult)) {
    _collectionItemPackResults.push_back(*pack);
  }
  return InitializeStashInternal(awardResult, iconSettings);
}

const StashItems& BaseRewardStash::GetStash() {
  SortingRewardStashUtility::Sort(Stash);
  return Stash;
}

// Here and in the two functions below, each item is added when its icon is loaded. `loads` collects these loads.
void BaseRewardStash::AddMiniEvents(Loads& loads, const IAwardResult& awardResult) {
  for (const auto* result : UniversalRewardsHelper::GetMiniEventRewards(awardResult)) {
    loads.push_back(Own(StashExtensions::AddMiniEventToStash(Stash, SpriteLoader, result->Event.Id())));
  }
}

void BaseRewardStash::AddCounters(Loads& loads, const UniversalRewardsHelper::Counters& counters, IconSizeType size) {
  for (const auto* counter : counters) loads.push_back(Own(AddCounterToStash(Stash, *counter, size)));
}

void BaseRewardStash::AddPacks(Loads& loads, const IAwardResult& awardResult, IconSizeType size) {
  for (const auto* result : UniversalRewardsHelper::GetCollectionPackRewards(awardResult)) {
    loads.push_back(Own(StashExtensions::AddPackToStash(Stash, *result, size)));
  }
}

// Fills the stash, which is the list of items that a reward screen shows. Completes when the icons are loaded. Despite
// its name, GetBuildingUniversalRewards returns the supplies, the energy and the quest points of any award.
Awaiter<> UniversalCompleteRewardStash::InitializeStashInternal(const IAwardResult& awardResult, IIconSettings icons) {
  Loads loads;
  AddMiniEvents(loads, awardResult);
  AddCounters(loads, UniversalRewardsHelper::GetBuildingUniversalRewards(awardResult), icons.CounterIconSize);
  AddPacks(loads, awardResult, icons.ItemPackIconSize);
  return AllOf(std::move(loads));
}

// Fills the stash, which is the list of items that a reward screen shows. Completes when the icons are loaded. Despite
// its name, GetRaidUniversalRewards returns the supplies, the energy and the quest points of any award.
Awaiter<> PveRewardStash::InitializeStashInternal(const IAwardResult& awardResult, IIconSettings icons) {
  Loads loads;
  AddMiniEvents(loads, awardResult);
  AddCounters(loads, UniversalRewardsHelper::GetRaidUniversalRewards(awardResult), icons.CounterIconSize);
  AddPacks(loads, awardResult, icons.ItemPackIconSize);
  return AllOf(std::move(loads));
}

Awaiter<> RaidCompleteRewardStash::InitializeStashInternal(const IAwardResult& awardResult, IIconSettings icons) {
  Loads loads;
  AddCounters(loads, UniversalRewardsHelper::GetRaidUniversalRewards(awardResult), icons.CounterIconSize);
  return AllOf(std::move(loads));
}

// Fills the list of items for a reward screen (Stash) with the counters that the player has won in a meeting with
// another player, such as 50 supplies. The screen shows nothing else of the award.
Awaiter<> PvpRewardStash::InitializeStashInternal(const IAwardResult& awardResult, IIconSettings icons) {
  for (const auto* result : UniversalRewardsHelper::GetPvpUniversalRewards(awardResult)) {
    const bool isWholeNumber = dynamic_cast<const Shared::CounterReward::Result::Long*>(result);
    if (!isWholeNumber) continue;  // an item can't show a fraction

    // The counter is added to the list when its icon is loaded. The caller doesn't wait for that: _isValidAward tells
    // it already now that the reward screen will have something to show.
    _isValidAward = true;
    Forget(Own(AddCounterToStash(Stash, *result, icons.CounterIconSize)));
  }
  return Framework::ToAsync();
}

}  // namespace Zendrik::Game
