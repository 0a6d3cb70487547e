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

// Fills the list of items for a reward screen (the stash) from what the player has got (`awardResult`). Each class of
// stashes chooses what it shows. The packs of cards are also remembered, so that they can be opened later.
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

// Adds an item for each mini event that the player has won, such as a boost that lasts for an hour. An item is added as
// soon as its icon is loaded. `loads` collects these loads, so that the caller can wait for them.
void BaseRewardStash::AddMiniEvents(Loads& loads, const IAwardResult& awardResult) {
  for (const auto* result : UniversalRewardsHelper::GetMiniEventRewards(awardResult)) {
    loads.push_back(Own(StashExtensions::AddMiniEventToStash(Stash, SpriteLoader, result->Event.Id())));
  }
}

// Adds an item for each of these counters, such as 50 energy. An item is added as soon as its icon is loaded. `loads`
// collects these loads, so that the caller can wait for them.
void BaseRewardStash::AddCounters(Loads& loads, const UniversalRewardsHelper::Counters& counters, IconSizeType size) {
  for (const auto* counter : counters) loads.push_back(Own(AddCounterToStash(Stash, *counter, size)));
}

// Adds an item for each pack of cards that the player has got. An item is added as soon as its icon is loaded. `loads`
// collects these loads, so that the caller can wait for them.
void BaseRewardStash::AddPacks(Loads& loads, const IAwardResult& awardResult, IconSizeType size) {
  for (const auto* result : UniversalRewardsHelper::GetCollectionPackRewards(awardResult)) {
    loads.push_back(Own(StashExtensions::AddPackToStash(Stash, *result, size)));
  }
}

// Fills the list of items for a reward screen (the stash) with the award's mini events, packs of cards, and the same
// counters as after a finished building. Completes when their icons are loaded.
Awaiter<> UniversalCompleteRewardStash::InitializeStashInternal(const IAwardResult& awardResult, IIconSettings icons) {
  Loads loads;
  AddMiniEvents(loads, awardResult);
  AddCounters(loads, UniversalRewardsHelper::GetBuildingUniversalRewards(awardResult), icons.CounterIconSize);
  AddPacks(loads, awardResult, icons.ItemPackIconSize);
  return AllOf(std::move(loads));
}

// Fills the list of items for a reward screen (the stash) with what the player gets for a milestone of an event: mini
// events, the same counters as after a raid, and packs of cards. Completes when their icons are loaded.
Awaiter<> PveRewardStash::InitializeStashInternal(const IAwardResult& awardResult, IIconSettings icons) {
  Loads loads;
  AddMiniEvents(loads, awardResult);
  AddCounters(loads, UniversalRewardsHelper::GetRaidUniversalRewards(awardResult), icons.CounterIconSize);
  AddPacks(loads, awardResult, icons.ItemPackIconSize);
  return AllOf(std::move(loads));
}

// Fills the list of items for a reward screen (the stash) with the counters that the player has got, for example in a
// raid. Completes when their icons are loaded.
Awaiter<> RaidCompleteRewardStash::InitializeStashInternal(const IAwardResult& awardResult, IIconSettings icons) {
  Loads loads;
  AddCounters(loads, UniversalRewardsHelper::GetRaidUniversalRewards(awardResult), icons.CounterIconSize);
  return AllOf(std::move(loads));
}

// Fills the list of items for a reward screen (the stash) with the counters that the player has won in a meeting with
// another player, such as 50 supplies.
Awaiter<> PvpRewardStash::InitializeStashInternal(const IAwardResult& awardResult, IIconSettings icons) {
  for (const auto* result : UniversalRewardsHelper::GetPvpUniversalRewards(awardResult)) {
    // Leave out counters that can have a fraction.
    const bool isWholeNumber = dynamic_cast<const Shared::CounterReward::Result::Long*>(result);
    if (!isWholeNumber) continue;

    // The counter is added to the list when its icon is loaded. The caller doesn't wait for that: _isValidAward tells
    // it already now that the reward screen will have something to show.
    _isValidAward = true;
    Forget(Own(AddCounterToStash(Stash, *result, icons.CounterIconSize)));
  }
  return Framework::ToAsync();
}

}  // namespace Zendrik::Game
