#pragma once

#include <span>

#include "Zendrik.Scripts/Features/Board/Chunks/Chunk.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"

namespace Zendrik::Game {

class LandingChunkContainer;
class TileSelector;

// A chunk that is shown on the board, with its tiles and props. When it is destroyed, its objects go back to their
// pools.
class ChunkView {
 public:
  ChunkView(LandingChunkContainer& container, std::vector<TileViewPtr> tiles, std::vector<PooledObject> objects,
            TileSelector& selector);
  ~ChunkView();
  ChunkView(const ChunkView&) = delete;
  ChunkView& operator=(const ChunkView&) = delete;

  std::uint64_t Id() const { return _container.InstanceId(); }
  // Returns null once the board's scene has been closed.
  const Ref<LandingChunkContainer>& Container() const { return _container; }
  Vector3 Position() const;
  const std::vector<TileViewPtr>& GetTiles() const { return _tiles; }
  TileViewPtr TryGetTileView(int tileId) const;

  // Shows or hides the tiles that the player hasn't passed yet.
  void Show() const;
  void Hide() const;
  // Marks these tiles as passed, and removes everything that stands on them. Tiles of other chunks are ignored.
  void DisableTiles(std::span<const int> tileIds, bool immediately) const;

 private:
  Ref<LandingChunkContainer> _container;
  std::vector<TileViewPtr> _tiles;
  std::vector<PooledObject> _objects;  // the chunk itself and its props
  TileSelector& _selector;
};

}  // namespace Zendrik::Game
