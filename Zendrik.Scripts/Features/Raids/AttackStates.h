#pragma once

// The base of another player is loaded for each raid and each heist.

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

// In the light of the board's time of day.
void LightForIntruder(const BuilderSceneRoot& base, Shared::IUser& user);

}  // namespace Zendrik::Game
