#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/ItemStashReward.h"

// Each adds a reward to a list once its look and icon are loaded. Equal rewards become one item, in whatever order
// their loads end, and one without a look gives none. The list has to outlive the operation; the reward need not.
namespace Zendrik::Game::StashExtensions {

using Framework::Awaiter;

Awaiter<> AddCounterToStash(StashItems& stash, const Shared::CounterReward::Result& result, IconSizeType iconSizeType);
Awaiter<> AddCounterToStash(StashItems& stash, Shared::IUser& user, const Shared::CounterReward& reward,
                            IconSizeType iconSizeType);
Awaiter<> AddCounterToStash(StashItems& stash, std::string counterId, std::int64_t amount, IconSizeType iconSizeType);

// Only for the kinds of event that are won as a prize.
Awaiter<> AddMiniEventToStash(StashItems& stash, AssetManagement::AssetLoader<Engine::Sprite>& spriteLoader,
                              std::string eventId);

Awaiter<> AddPackToStash(StashItems& stash, const Shared::CollectionItemsPackReward::Result& result,
                         IconSizeType iconSizeType);
Awaiter<> AddPackToStash(StashItems& stash, Shared::IUser& user, const Shared::CollectionItemsPackReward& reward,
                         IconSizeType iconSizeType);
Awaiter<> AddPackToStash(StashItems& stash, std::string packId, int cardsAmount, IconSizeType iconSizeType);

}  // namespace Zendrik::Game::StashExtensions
