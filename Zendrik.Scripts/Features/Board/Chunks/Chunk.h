#pragma once

#include <vector>

#include "Orvane.Local.Shared/Tiles/ChunkType.h"
#include "Zendrik.Scripts/Features/Board/Chunks/GraphNode.h"

// The rules lay tiles in chunks. Each is drawn by one of the area's variants of its type.
namespace Zendrik::Game {

class PathAreaViewDescriptionProvider;
struct ChunkData;

struct Chunk {
  int FirstTileId;
  Shared::ChunkType ChunkType;
  const Game::ChunkData* ChunkData;
  std::vector<int> TileIndices;  // branch after branch
  std::vector<int> ExitTiles;    // the last of each branch
  std::size_t JoinsExit = 0;     // of the chunk before it

  bool Holds(int tileId) const;
};

using ChunkNode = GraphNode<Chunk>::Ptr;

// The variants of the area.
class ChunkFactory {
 public:
  explicit ChunkFactory(PathAreaViewDescriptionProvider& area) : _area(area) {}

  // Once the area is loaded.
  void Prewarm();
  // Throws a KeyNotFoundError for a type that the area's rules don't list.
  const std::vector<const ChunkData*>& GetChunksData(Shared::ChunkType type) const;
  static Chunk CreateChunk(Shared::ChunkType type, const ChunkData& variant, std::vector<int> tiles);

 private:
  PathAreaViewDescriptionProvider& _area;
  std::vector<std::vector<const ChunkData*>> _variants;
};

}  // namespace Zendrik::Game
