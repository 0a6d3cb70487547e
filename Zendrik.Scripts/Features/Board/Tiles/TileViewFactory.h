/*
 * Loads the looks of the tiles, and makes tiles for the board from these looks and from pooled
 * objects. TileViewFactory checks with TileViewStatesProvider that a tile has a look, then rents
 * an object and places it at the anchor. Both Load calls must have finished before the first
 * Create.
 */
#pragma once

#include <optional>

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class PathDataProvider;
class PathRootProvider;

// Loads how each kind of tile looks.
class TileViewStatesProvider : public Service {
 public:
  Awaiter<> Load();

  const auto& States() const { return _looks->States; }
  // Returns null if no look has this key, whereas LookOf throws a FormatError.
  const TileViewState* Find(std::string_view key) const;
  const TileViewState& LookOf(const Shared::TileDescription& tile) const;

 private:
  AssetManagement::AssetLoader<TileViewStates> _loader;
  Ref<TileViewStates> _looks;
};

// The objects of the tiles come from a pool.
class TileViewFactory : public Service {
 public:
  TileViewFactory(PathRootProvider& root, PathDataProvider& path, TileViewStatesProvider& looks, PoolManager& pools,
                  AudioManager& audio, NavigationSystem& navigation)
      : _root(root), _path(path), _looks(looks), _pools(pools), _audio(audio), _navigation(navigation) {}

  Awaiter<> Load();
  // The caller must dispose the tile.
  TileViewPtr Create(int tileId, const Engine::Object& anchor);

 private:
  PathRootProvider& _root;
  PathDataProvider& _path;
  TileViewStatesProvider& _looks;
  PoolManager& _pools;
  AudioManager& _audio;
  NavigationSystem& _navigation;
  AssetManagement::AssetLoader<Engine::Object> _loader;
  // Empty until Load fills it; value() in Create throws while it is empty.
  std::optional<Pool> _tiles;
};

}  // namespace Zendrik::Game
