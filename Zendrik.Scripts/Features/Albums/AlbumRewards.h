#pragma once

#include "Zendrik.Scripts/Features/Albums/CollectionsCollectService.h"

namespace Zendrik::Game {

// Shows the player a reward, such as that of a completed album. Completes when the player has closed the screen. A
// reward without supply or energy isn't shown, and completes at once.
Framework::Awaiter<> ShowAlbumReward(CollectionsCollectService::Collected reward);

}  // namespace Zendrik::Game
