#pragma once

#include "Zendrik.Scripts/Features/Albums/CollectionsCollectService.h"

namespace Zendrik::Game {

// Completes when the player has closed the screen. A reward without supplies or energy isn't shown.
Framework::Awaiter<> ShowAlbumReward(CollectionsCollectService::Collected reward);

}  // namespace Zendrik::Game
