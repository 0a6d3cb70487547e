#include "Zendrik.Scripts/Features/Board/Chunks/Chunk.h"

#include <algorithm>

#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"

namespace Zendrik::Game {

const Services<ChunkFactory> services;

bool Chunk::Holds(int tileId) const {
  return std::ranges::find(TileIndices, tileId) != TileIndices.end();
}

// Notes how each type of chunk can look in this area. The ChunkDescriptions have the order of ChunkType, which is the
// index of `_variants`.
void ChunkFactory::Prewarm() {
  _variants.clear();
  for (const ChunkDescription& type : _area.AreaViewDescription()->Rules->ChunkDescriptions) {
    auto& variants = _variants.emplace_back();
    for (const ChunkData& variant : type.ChunkData) variants.push_back(&variant);
  }
}

const std::vector<const ChunkData*>& ChunkFactory::GetChunksData(Shared::ChunkType type) const {
  const auto index = static_cast<std::size_t>(type);
  if (index >= _variants.size()) throw Framework::KeyNotFoundError();
  return _variants[index];
}

// The road leaves a chunk at its last tile, and a fork (Crossroad) at the last tile of each way.
Chunk ChunkFactory::CreateChunk(Shared::ChunkType type, const ChunkData& variant, std::vector<int> tiles) {
  std::vector<int> exits{tiles.back()};
  if (type == Shared::ChunkType::Crossroad) {
    // The first tile is the fork. After it come the tiles on the left, and then as many tiles on the right.
    // With three on each side, there are seven tiles, and tiles[3] is the last on the left.
    const int lastOnTheLeft = tiles[(tiles.size() - 1) / 2];
    exits.insert(exits.begin(), lastOnTheLeft);
  }
  return {tiles.front(), type, &variant, std::move(tiles), std::move(exits)};
}

}  // namespace Zendrik::Game
