#pragma once

#include "Zendrik.Scripts/Features/Albums/CollectionsCollectService.h"

namespace Zendrik::Game {

// Shows a reward under the banner of its kind, until that is closed. One without supply or energy is not shown.
Framework::Awaiter<> ShowAlbumReward(CollectionsCollectService::Collected reward);

}  // namespace Zendrik::Game
