#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/ItemStashReward.h"

// Functions that add a reward to the items of a reward screen, as soon as the icon of the reward is loaded. If there
// already is an item for the same counter, event or pack, the amount is added to this item. A reward is left out if the
// game's files don't say how to show it. `stash` must not be destroyed before the call completes.
namespace Zendrik::Game::StashExtensions {

using Framework::Awaiter;

Awaiter<> AddCounterToStash(StashItems& stash, const Shared::CounterReward::Result& result, IconSizeType iconSizeType);
Awaiter<> AddCounterToStash(StashItems& stash, Shared::IUser& user, const Shared::CounterReward& reward,
                            IconSizeType iconSizeType);
Awaiter<> AddCounterToStash(StashItems& stash, std::string counterId, std::int64_t amount, IconSizeType iconSizeType);

// Events that can't be won, such as tournaments, are left out.
Awaiter<> AddMiniEventToStash(StashItems& stash, AssetManagement::AssetLoader<Engine::Sprite>& spriteLoader,
                              std::string eventId);

Awaiter<> AddPackToStash(StashItems& stash, const Shared::CollectionItemsPackReward::Result& result,
                         IconSizeType iconSizeType);
Awaiter<> AddPackToStash(StashItems& stash, Shared::IUser& user, const Shared::CollectionItemsPackReward& reward,
                         IconSizeType iconSizeType);
Awaiter<> AddPackToStash(StashItems& stash, std::string packId, int cardsAmount, IconSizeType iconSizeType);

}  // namespace Zendrik::Game::StashExtensions
