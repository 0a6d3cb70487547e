#pragma once

#include "Zendrik.Scripts/Interface/Tooltips/TooltipData.h"

namespace Zendrik::Shared {
struct CollectionItemsPackReward;
}

namespace Zendrik::Game {

// While no album is open, the player wouldn't get the pack, so it must not be shown among the rewards.
bool WouldGetPack(const Shared::CollectionItemsPackReward& pack, Shared::IUser& user);

// Returns what the tooltip shows for the pack that has this picture as one of its icons. If there is no such pack, the
// tooltip only shows the picture and the number of cards.
Framework::Awaiter<CardPackLook> FindCardPackLook(Engine::Ref<Engine::Sprite> sprite, std::string cardsAmount);

}  // namespace Zendrik::Game
