#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Common/Pools/PoolManager.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// The pools from which the board takes effects, chests, enemies and props.
namespace Zendrik::Game {

class PathAreaViewDescriptionProvider;
class PathRootProvider;
class TileViewStatesProvider;

struct RuntimePoolManager : PoolManager {
  explicit RuntimePoolManager(PathRootProvider& root);
};

// Loads the templates of all tile effects and of all enemies in the area, and makes a pool for each.
class PoolManagerInitializer : public Service {
 public:
  PoolManagerInitializer(PathAreaViewDescriptionProvider& area, PoolManager& pools, TileViewStatesProvider& tileLooks)
      : _area(area), _pools(pools), _tileLooks(tileLooks) {}

  Awaiter<> Load();

 private:
  Awaiter<> PrewarmPool(std::string address);

  PathAreaViewDescriptionProvider& _area;
  PoolManager& _pools;
  TileViewStatesProvider& _tileLooks;
  AssetManagement::AssetLoader<Engine::Object> _templates;
};

}  // namespace Zendrik::Game
