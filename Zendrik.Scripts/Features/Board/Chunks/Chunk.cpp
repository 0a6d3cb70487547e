#include "Zendrik.Scripts/Features/Board/Chunks/Chunk.h"

#include <algorithm>

#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"

namespace Zendrik::Game {

const Services<ChunkFactory> services;

bool Chunk::Holds(int tileId) const {
  return std::ranges::find(TileIndices, tileId) != TileIndices.end();
}

void ChunkFactory::Prewarm() {
  _variants.clear();
  for (const ChunkDescription& ofType : _area.AreaViewDescription()->Rules->ChunkDescriptions) {
    auto& variants = _variants.emplace_back();
    for (const ChunkData& variant : ofType.ChunkData) variants.push_back(&variant);
  }
}

const std::vector<const ChunkData*>& ChunkFactory::GetChunksData(Shared::ChunkType type) const {
  const auto index = static_cast<std::size_t>(type);
  if (index >= _variants.size()) throw Framework::KeyNotFoundError();
  return _variants[index];
}

Chunk ChunkFactory::CreateChunk(Shared::ChunkType type, const ChunkData& variant, std::vector<int> tiles) {
  std::vector<int> exits{tiles.back()};
  // A fork, and two branches of the same length.
  if (type == Shared::ChunkType::Crossroad) exits.insert(exits.begin(), tiles[(tiles.size() - 1) / 2]);
  return {tiles.front(), type, &variant, std::move(tiles), std::move(exits)};
}

}  // namespace Zendrik::Game
