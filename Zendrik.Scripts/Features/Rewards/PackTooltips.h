#pragma once

#include "Zendrik.Scripts/Interface/Tooltips/TooltipData.h"

namespace Zendrik::Shared {
struct CollectionItemsPackReward;
}

namespace Zendrik::Game {

// While all albums are shut the configuration gives no packs, so nothing may promise one.
bool IsPackWithheld(const Shared::CollectionItemsPackReward& pack, Shared::IUser& user);

// The look of whichever pack has this picture among its icons, for a CardPackTooltipData. Where none has, which is
// logged, it is the picture and the amount alone.
Framework::Awaiter<CardPackLook> FindCardPackLook(Engine::Ref<Engine::Sprite> sprite, std::string cardsAmount);

}  // namespace Zendrik::Game
