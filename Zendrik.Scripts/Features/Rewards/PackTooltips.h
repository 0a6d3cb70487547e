#pragma once

#include "Zendrik.Scripts/Interface/Tooltips/TooltipData.h"

namespace Zendrik::Shared {
struct CollectionItemsPackReward;
}

namespace Zendrik::Game {

// Returns whether the player would get this pack of cards now. If they wouldn't, because no album is open, the pack
// must not be shown among the rewards.
bool WouldGetPack(const Shared::CollectionItemsPackReward& pack, Shared::IUser& user);

// Finds the pack that has this picture as one of its icons, and returns what its tooltip shows. If there is no such
// pack, this logs an error, and the tooltip only shows the picture and the number of cards.
Framework::Awaiter<CardPackLook> FindCardPackLook(Engine::Ref<Engine::Sprite> sprite, std::string cardsAmount);

}  // namespace Zendrik::Game
