/*
 * Shows, hides and finally gives back the tiles and props of one chunk. ChunkViewFactory hands
 * them over ready made, and the destructor runs when PathViewManager drops the view. A tile is
 * looked up by its id, and null for an unknown id lets DisableTiles pass over tiles of other
 * chunks.
 */
#include "Zendrik.Scripts/Features/Board/Chunks/ChunkView.h"

#include <algorithm>

#include "Zendrik.Scripts/Features/Board/Chunks/ChunkContainer.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileSelector.h"

namespace Zendrik::Game {

ChunkView::ChunkView(LandingChunkContainer& container, std::vector<TileViewPtr> tiles,
                     std::vector<PooledObject> objects, TileSelector& selector)
    : _container(container), _tiles(std::move(tiles)), _objects(std::move(objects)), _selector(selector) {}

ChunkView::~ChunkView() {
  // The factory puts the chunk's own object last in this list, so the props go back before it.
  for (const PooledObject& object : _objects) object.Return();
  for (const TileViewPtr& tile : _tiles) {
    if (!tile->IsDisposed()) tile->Dispose();
  }
}

Vector3 ChunkView::Position() const {
  return _container->Owner().Position();
}

TileViewPtr ChunkView::TryGetTileView(int tileId) const {
  const auto found = std::ranges::find(_tiles, tileId, &TileView::TileId);
  return found == _tiles.end() ? nullptr : *found;
}

void ChunkView::Show() const {
  for (const TileViewPtr& tile : _tiles) tile->PlayShow();
}

void ChunkView::Hide() const {
  for (const TileViewPtr& tile : _tiles) tile->PlayHide();
}

// This can be const although the tiles change, because only the list of pointers is const here.
void ChunkView::DisableTiles(std::span<const int> tileIds, bool immediately) const {
  for (const int tileId : tileIds) {
    const TileViewPtr tile = TryGetTileView(tileId);
    if (!tile) continue;                                     // it belongs to another chunk
    tile->ClearLandingZoneObjects(/*isTileRemoved=*/false);  // removes the chests and enemies on it
    tile->SetPass(immediately);                              // the tile loses its colours
    _selector.ClearSelection(*tile);                         // removes the mark that says where the last roll leads
  }
}

}  // namespace Zendrik::Game
