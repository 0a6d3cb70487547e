#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Common/Pools/PoolManager.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// The pools of the board, from which effects, chests, enemies and props are rented. Ask for a PoolManager.
namespace Zendrik::Game {

class PathAreaViewDescriptionProvider;
class PathRootProvider;
class TileViewStatesProvider;

struct RuntimePoolManager : PoolManager {
  explicit RuntimePoolManager(PathRootProvider& root);
};

// Gives every effect of a tile and every enemy of the area a pool, whose id is the template's address.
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
