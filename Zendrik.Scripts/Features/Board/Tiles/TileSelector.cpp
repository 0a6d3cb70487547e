#include "Zendrik.Scripts/Features/Board/Tiles/TileSelector.h"

#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"

namespace Zendrik::Game {

const Services<TileSelector> services;

// Loads the mark for the tile to which a roll leads. Makes two copies of this mark, which stay hidden until they are
// needed.
Awaiter<> TileSelector::Load() {
  const Ref<Engine::Object> selector = co_await _loader.LoadAssetAsync("TileSelector");
  for (Mark& mark : _marks) mark.Object = _root.Root().AddChild(selector->Clone());
  ClearSelection();
}

// Marks the tiles to which a roll leads, and removes earlier marks. There are two marks, because a roll may lead over a
// fork. In this case, one tile is marked on each way.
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

// When the player rolls, a mark shows to which tile the roll leads. Removes this mark from the given tile, if it is
// there.
void TileSelector::ClearSelection(const TileView& tile) {
  for (Mark& mark : _marks) {
    if (mark.TileId != tile.TileId()) continue;
    mark.TileId.reset();
    mark.Object->SetActive(false);
  }
}

// Shows or hides the marks that lie on a tile. Unused marks stay hidden.
void TileSelector::SetShown(bool isShown) const {
  for (const Mark& mark : _marks) {
    if (mark.Object) mark.Object->SetActive(isShown && mark.TileId);
  }
}

}  // namespace Zendrik::Game
