#include "Zendrik.Scripts/Features/Board/Tiles/TileViewFactory.h"

#include "Zendrik.Scripts/Features/Board/Scene/PathDataProvider.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TilePushMono.h"

namespace Zendrik::Game {
namespace {

const Services<TileViewStatesProvider, TileViewFactory> services;

// How many tiles are made in advance: enough for five chunks, two of which are forks.
constexpr std::size_t IdleTiles = 44;

}  // namespace

Awaiter<> TileViewStatesProvider::Load() {
  _looks = co_await _loader.LoadAssetAsync("TileViewStates");
  if (!_looks) throw Framework::InvalidOperationError("The looks of the tiles can't be loaded");
}

const TileViewState* TileViewStatesProvider::Find(std::string_view key) const {
  const auto found = States().find(key);
  return found == States().end() ? nullptr : found->second;
}

const TileViewState& TileViewStatesProvider::LookOf(const Shared::TileDescription& tile) const {
  if (const TileViewState* const look = Find(tile.ViewDescription)) return *look;
  throw Framework::FormatError("TileViewState not found for tile description:'" + tile.ViewDescription + "'");
}

Awaiter<> TileViewFactory::Load() {
  const Ref<Engine::Object> tile = co_await _loader.LoadAssetAsync("tile_view");
  _tiles.emplace(*tile, _root.Root().AddChild("[Pool] TileView"), IdleTiles);
}

TileViewPtr TileViewFactory::Create(int tileId, const Engine::Object& anchor) {
  const Shared::TileDescription& tile = *_path.GetCurrentPathGraphData().Tiles[tileId].Tile.Value();
  _looks.LookOf(tile);  // throws if the tile has no look, before anything is taken from the pool

  const auto object = _tiles.value().Rent<TilePushMono>(/*activate=*/true);
  object.Instance->SetPosition(anchor.Position());
  object.Instance->SetRotation(anchor.Rotation());
  const auto view = std::make_shared<TileView>(tileId, tile, object, _looks, _audio, _navigation);
  view->TrySpawnVFX(TileStateType::Idle, _pools, /*activate=*/true);  // a look may have an effect that is always there
  return view;
}

}  // namespace Zendrik::Game
