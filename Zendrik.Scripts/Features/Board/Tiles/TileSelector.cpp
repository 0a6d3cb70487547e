#include "Zendrik.Scripts/Features/Board/Tiles/TileSelector.h"

#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"

namespace Zendrik::Game {

const Services<TileSelector> services;

// Makes two copies of the mark, which stay hidden until they are needed.
Awaiter<> TileSelector::Load() {
  const Ref<Engine::Object> selector = co_await _loader.LoadAssetAsync("TileSelector");
  for (Mark& mark : _marks) mark.Object = _root.Root().AddChild(selector->Clone());
  ClearSelection();
}

// There are two marks, because a roll may lead over a fork.
void TileSelector::SelectTiles(const std::vector<TileViewPtr>& tiles) {
  for (std::size_t i = 0; i < _marks.size(); ++i) {
    Mark& mark = _marks[i];
    mark.TileId.reset();
    const bool isNeeded = i < tiles.size();
    if (!isNeeded) continue;
    mark.TileId = tiles[i]->TileId();
    mark.Object->SetPosition(tiles[i]->Position());
  }
  SetShown(true);  // shows the marks that have a tile, and hides the others
}

// When the player rolls, a mark shows to which tile the roll leads.
void TileSelector::ClearSelection(const TileView& tile) {
  for (Mark& mark : _marks) {
    if (mark.TileId != tile.TileId()) continue;
    mark.TileId.reset();
    mark.Object->SetActive(false);
  }
}

// Unused marks stay hidden.
void TileSelector::SetShown(bool isShown) const {
  for (const Mark& mark : _marks) {
    if (mark.Object) mark.Object->SetActive(isShown && mark.TileId);
  }
}

}  // namespace Zendrik::Game
