#pragma once

#include <span>

#include "Zendrik.Scripts/Features/Board/Chunks/Chunk.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"

namespace Zendrik::Game {

class LandingChunkContainer;
class TileSelector;

// A chunk on the board. Its tiles, and the rented objects that it is made of, go back to their pools with it.
class ChunkView {
 public:
  ChunkView(LandingChunkContainer& container, std::vector<TileViewPtr> tiles, std::vector<PooledObject> objects,
            TileSelector& selector);
  ~ChunkView();
  ChunkView(const ChunkView&) = delete;
  ChunkView& operator=(const ChunkView&) = delete;

  // No other that is shown at the same time has it.
  std::uint64_t Id() const { return _container.InstanceId(); }
  // Absent once the scene is closed.
  const Ref<LandingChunkContainer>& Container() const { return _container; }
  Vector3 Position() const;
  const std::vector<TileViewPtr>& GetTiles() const { return _tiles; }
  // Null for a tile of another chunk.
  TileViewPtr TryGetTileView(int tileId) const;

  void Show() const;
  void Hide() const;
  // Those of them that it holds are passed and cleared.
  void DisableTiles(std::span<const int> tileIds, bool immediately) const;

 private:
  Ref<LandingChunkContainer> _container;
  std::vector<TileViewPtr> _tiles;
  std::vector<PooledObject> _objects;
  TileSelector& _selector;
};

}  // namespace Zendrik::Game
