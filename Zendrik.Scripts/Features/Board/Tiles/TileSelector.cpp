#include "Zendrik.Scripts/Features/Board/Tiles/TileSelector.h"

#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"

namespace Zendrik::Game {

const Services<TileSelector> services;

Awaiter<> TileSelector::Load() {
  const Ref<Engine::Object> selector = co_await _loader.LoadAssetAsync("TileSelector");
  for (Mark& mark : _marks) mark.Object = _root.Root().AddChild(selector->Clone());
  ClearSelection();
}

void TileSelector::SelectTiles(const std::vector<TileViewPtr>& tiles) {
  for (std::size_t i = 0; i < _marks.size(); ++i) {
    _marks[i].TileId.reset();
    if (i >= tiles.size()) continue;
    _marks[i].TileId = tiles[i]->TileId();
    _marks[i].Object->SetPosition(tiles[i]->Position());
  }
  SetShown(true);
}

void TileSelector::ClearSelection(const TileView& tile) {
  for (Mark& mark : _marks) {
    if (mark.TileId != tile.TileId()) continue;
    mark.TileId.reset();
    mark.Object->SetActive(false);
  }
}

void TileSelector::SetShown(bool isShown) const {
  for (const Mark& mark : _marks) {
    if (mark.Object) mark.Object->SetActive(isShown && mark.TileId);
  }
}

}  // namespace Zendrik::Game
