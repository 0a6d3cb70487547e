#pragma once

#include <vector>

#include "Orvane.Local.Shared/Tiles/ChunkType.h"
#include "Zendrik.Scripts/Features/Board/Chunks/GraphNode.h"

// The tiles of a path come in groups, called chunks: six tiles in a row, a fork with the tiles of both ways, or the
// place of a boss. Each chunk is a piece of the board. An area can have several variants of a type, whose roads
// wind differently.
namespace Zendrik::Game {

class PathAreaViewDescriptionProvider;
struct ChunkData;

struct Chunk {
  int FirstTileId;
  Shared::ChunkType ChunkType;
  const Game::ChunkData* ChunkData;
  std::vector<int> TileIndices;  // the ids of its tiles; after a fork, first those on the left, then those on the right
  std::vector<int> ExitTiles;    // the last tile; after a fork, the last one on the left and on the right
  std::size_t JoinsExit = 0;     // the exit of the previous chunk that leads here, as an index of its ExitTiles

  bool Holds(int tileId) const;
};

using ChunkNode = GraphNode<Chunk>::Ptr;

// Lists the variants that the area has of each type of chunk.
class ChunkFactory {
 public:
  explicit ChunkFactory(PathAreaViewDescriptionProvider& area) : _area(area) {}

  // Call this when the area has been loaded.
  void Prewarm();
  const std::vector<const ChunkData*>& GetChunksData(Shared::ChunkType type) const;
  static Chunk CreateChunk(Shared::ChunkType type, const ChunkData& variant, std::vector<int> tiles);

 private:
  PathAreaViewDescriptionProvider& _area;
  std::vector<std::vector<const ChunkData*>> _variants;
};

}  // namespace Zendrik::Game
