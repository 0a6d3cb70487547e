#pragma once

#include "Zendrik.Scripts/Features/Albums/CollectionsCollectService.h"

namespace Zendrik::Game {

// Shows the player a reward, such as the reward for a completed album. Completes when the player has closed the screen.
// A reward without supplies or energy isn't shown, and the call completes at once.
Framework::Awaiter<> ShowAlbumReward(CollectionsCollectService::Collected reward);

}  // namespace Zendrik::Game
