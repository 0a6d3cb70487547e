#pragma once

#include <vector>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Scopes/Service.h"
#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/ItemStashReward.h"

// A stash is the list of items that a reward screen shows. It is filled from what an action has given the player, and
// also loads the icons:
//
//   const auto stash = std::make_shared<PveRewardStash>();
//   co_await stash->InitializeStash(award, _screen.IconSettings());
//   co_await _screen.SetupTournamentAsync(eventId, stash, "pve_event_milestone_title");
//
// The award may be destroyed when InitializeStash has returned. For most rewards, you don't need a stash: just call the
// reward screen's ShowAward.
namespace Zendrik::Game {

using PackResults = std::vector<Shared::CollectionItemsPackReward::Result>;

// Each class of stashes shows other parts of an award.
class BaseRewardStash : public Engine::Service {
 public:
  // Completes when the icons are loaded.
  Framework::Awaiter<> InitializeStash(const Shared::IAwardResult& awardResult, IIconSettings iconSettings);

  // Returns the items in the order in which they are shown.
  const StashItems& GetStash();
  std::size_t StashCount() const { return Stash.size(); }
  // Returns all packs of cards in the award, even if they aren't among the items that the reward screen shows.
  const PackResults& CollectionItemPackResults() const { return _collectionItemPackResults; }
  bool HavePacks() const { return !_collectionItemPackResults.empty(); }

 protected:
  using Loads = std::vector<Framework::Awaiter<>>;

  // Fills Stash with those parts of the award that this kind of stash shows.
  virtual Framework::Awaiter<> InitializeStashInternal(const Shared::IAwardResult& awardResult,
                                                       IIconSettings iconSettings) = 0;
  void AddMiniEvents(Loads& loads, const Shared::IAwardResult& awardResult);
  void AddCounters(Loads& loads, const std::vector<const Shared::CounterReward::Result*>& counters, IconSizeType size);
  void AddPacks(Loads& loads, const Shared::IAwardResult& awardResult, IconSizeType size);
  // Every task that adds items to Stash must go through this function, which cancels it together with the stash.
  Framework::Awaiter<> Own(Framework::Awaiter<> load) { return _loads.Own(std::move(load)); }

  AssetManagement::AssetLoader<Engine::Sprite> SpriteLoader;
  StashItems Stash;

 private:
  PackResults _collectionItemPackResults;
  Framework::Tasks _loads;
};
using IUniversalRewardStash = BaseRewardStash;

// Shows the mini events, the counters and the packs of cards of an award.
class UniversalCompleteRewardStash : public BaseRewardStash {
  Framework::Awaiter<> InitializeStashInternal(const Shared::IAwardResult&, IIconSettings) override;
};

// Shows what the player gets for a milestone of an event: mini events, counters and packs of cards.
class PveRewardStash : public BaseRewardStash {
  Framework::Awaiter<> InitializeStashInternal(const Shared::IAwardResult&, IIconSettings) override;
};

// Shows only the counters of an award, such as the supplies from a raid.
class RaidCompleteRewardStash : public BaseRewardStash {
  Framework::Awaiter<> InitializeStashInternal(const Shared::IAwardResult&, IIconSettings) override;
};

// Shows the counters that the player gets in a meeting with another survivor. InitializeStash completes at once, but
// each item is only added when its icon has been loaded.
class PvpRewardStash : public BaseRewardStash {
 public:
  // Returns whether the award contains anything that this stash shows.
  bool IsValidAward() const { return _isValidAward; }

 private:
  Framework::Awaiter<> InitializeStashInternal(const Shared::IAwardResult&, IIconSettings) override;

  bool _isValidAward = false;
};

}  // namespace Zendrik::Game
