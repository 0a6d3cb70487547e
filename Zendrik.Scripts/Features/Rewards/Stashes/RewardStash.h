#pragma once

#include <vector>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Scopes/Service.h"
#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/ItemStashReward.h"

// A stash turns awards into the items of a reward screen, with their icons loaded:
//
//   const auto stash = std::make_shared<PveRewardStash>();
//   co_await stash->InitializeStash(award, _screen.IconSettings());
//   co_await _screen.SetupTournamentAsync(eventId, stash, "pve_event_milestone_title");
//
// It is done with an award when the call returns, and its loads end with it. Most prizes need no more than the reward
// screen's ShowAward.
namespace Zendrik::Game {

using PackResults = std::vector<Shared::CollectionItemsPackReward::Result>;

class BaseRewardStash : public Engine::Service {
 public:
  // Adds to what it has.
  Framework::Awaiter<> InitializeStash(const Shared::IAwardResult& awardResult, IIconSettings iconSettings);

  // In the order in which they are shown.
  const StashItems& GetStash();
  std::size_t StashCount() const { return Stash.size(); }
  // Of every pack, also of those that have no item.
  const PackResults& CollectionItemPackResults() const { return _collectionItemPackResults; }
  bool HavePacks() const { return !_collectionItemPackResults.empty(); }

 protected:
  using Loads = std::vector<Framework::Awaiter<>>;

  virtual Framework::Awaiter<> InitializeStashInternal(const Shared::IAwardResult& awardResult,
                                                       IIconSettings iconSettings) = 0;
  void AddMiniEvents(Loads& loads, const Shared::IAwardResult& awardResult);
  void AddPacks(Loads& loads, const Shared::IAwardResult& awardResult, IconSizeType size);
  // Whatever adds to the items goes through this.
  Framework::Awaiter<> Own(Framework::Awaiter<> load) { return _loads.Own(std::move(load)); }

  AssetManagement::AssetLoader<Engine::Sprite> SpriteLoader;
  StashItems Stash;

 private:
  PackResults _collectionItemPackResults;
  Framework::Tasks _loads;
};
using IUniversalRewardStash = BaseRewardStash;

// Mini events, counters and packs.
class UniversalCompleteRewardStash : public BaseRewardStash {
  Framework::Awaiter<> InitializeStashInternal(const Shared::IAwardResult&, IIconSettings) override;
};

// The same for the milestones of events.
class PveRewardStash : public BaseRewardStash {
  Framework::Awaiter<> InitializeStashInternal(const Shared::IAwardResult&, IIconSettings) override;
};

// Counters alone.
class RaidCompleteRewardStash : public BaseRewardStash {
  Framework::Awaiter<> InitializeStashInternal(const Shared::IAwardResult&, IIconSettings) override;
};

// Whole-numbered counters alone. Its initialization does not wait for the items, which come as they are loaded.
class PvpRewardStash : public BaseRewardStash {
 public:
  // Whether the award had anything to show.
  bool IsValidAward() const { return _isValidAward; }

 private:
  Framework::Awaiter<> InitializeStashInternal(const Shared::IAwardResult&, IIconSettings) override;

  bool _isValidAward = false;
};

}  // namespace Zendrik::Game
