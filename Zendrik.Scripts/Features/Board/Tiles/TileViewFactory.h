#pragma once

#include <optional>

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class PathDataProvider;
class PathRootProvider;

// Holds the looks of all kinds of tile.
class TileViewStatesProvider : public Service {
 public:
  Awaiter<> Load();

  const auto& States() const { return _looks->States; }
  // Null for an unknown key.
  const TileViewState* Find(std::string_view key) const;
  // Throws where the configuration names a look that there is not.
  const TileViewState& LookOf(const Shared::TileDescription& tile) const;

 private:
  AssetManagement::AssetLoader<TileViewStates> _loader;
  Ref<TileViewStates> _looks;
};

class TileViewFactory : public Service {
 public:
  TileViewFactory(PathRootProvider& root, PathDataProvider& path, TileViewStatesProvider& looks, PoolManager& pools,
                  AudioManager& audio, NavigationSystem& navigation)
      : _root(root), _path(path), _looks(looks), _pools(pools), _audio(audio), _navigation(navigation) {}

  Awaiter<> Load();
  // With its idle effect. The caller disposes it.
  TileViewPtr Create(int tileId, const Engine::Object& anchor);

 private:
  PathRootProvider& _root;
  PathDataProvider& _path;
  TileViewStatesProvider& _looks;
  PoolManager& _pools;
  AudioManager& _audio;
  NavigationSystem& _navigation;
  AssetManagement::AssetLoader<Engine::Object> _loader;
  std::optional<Pool> _tiles;
};

}  // namespace Zendrik::Game
