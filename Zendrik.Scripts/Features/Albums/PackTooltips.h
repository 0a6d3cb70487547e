#pragma once

#include "Zendrik.Scripts/Interface/Tooltips/TooltipData.h"

namespace Zendrik::Game {

// The look of whichever pack has this picture among its icons, for a CardPackTooltipData. Where none has, which is
// logged, it is the picture and the amount alone.
Framework::Awaiter<CardPackLook> FindCardPackLook(Engine::Ref<Engine::Sprite> sprite, std::string cardsAmount);

}  // namespace Zendrik::Game
