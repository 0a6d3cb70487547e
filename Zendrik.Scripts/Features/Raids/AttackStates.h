#pragma once

// The two game states in which the player is in somebody else's base: RaidState and HeistState. The target's base is
// loaded when an attack begins, and unloaded when the attack ends.

#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"

namespace Zendrik::Game {

class HeistLoader;
class RaidLoader;

struct RaidSceneProvider : SceneProvider<BuilderLoaderBase, BuilderSceneRoot> {
  explicit RaidSceneProvider(RaidLoader& loader);
};

struct HeistSceneProvider : SceneProvider<BuilderLoaderBase, BuilderSceneRoot> {
  explicit HeistSceneProvider(HeistLoader& loader);
};

// Gives an attacked base the light for the time of day on the board.
void LightForIntruder(const BuilderSceneRoot& base, Shared::IUser& user);

}  // namespace Zendrik::Game
