#include "Zendrik.Scripts/Features/Board/Chunks/ChunksManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>
#include <ranges>
#include <set>

#include "Orvane.Framework/Text/EnumName.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/Features/Board/Loading/ChangePathModel.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathDataProvider.h"
#include "Zendrik.Scripts/Session/Lobby/PublicIdProvider.h"

namespace Zendrik::Game {

const Services<ChunksManager> services;

// The board consists of chunks, and there can be several variants of a type of chunk. This class finds variants whose
// roads fit together, from one chunk up to the next boss or fork.
//
// The road enters a chunk at one end, and leaves it at an exit. A fork has two exits, one for each way. Each variant
// has a number for its entrance (InIndex), and one for each exit (OutIndex). Two roads fit together if the number of
// the exit is the same as that of the next entrance.
class ChunksManager::VariantSearch {
 public:
  VariantSearch(const Shared::PathGraphData& graph, const ChunkFactory& factory, std::uint32_t seed)
      : _graph(graph), _factory(factory), _random(seed) {}

  // A chunk is a piece of the board, such as six tiles in a row. Returns the chunks that follow this exit of `chunk`,
  // up to the next boss or fork, the farthest first. Returns an empty list if the area has no chunks that fit there, or
  // if the path doesn't have all of these tiles yet.
  std::vector<Chunk> FindChunksAfter(const Chunk& chunk, std::size_t exit) {
    // After an exit, there is always a single tile. If it is missing, the rules will add it to the path later.
    const auto& nextTiles = _graph.Tiles[chunk.ExitTiles[exit]].Children;
    if (nextTiles.Count() != 1) return {};

    // `shapes` has a number for each exit. The next chunk only fits there if its InIndex is the same number.
    const std::vector<int>& shapes = chunk.ChunkData->OutIndex;
    if (exit >= shapes.size()) throw Framework::IndexError();

    std::vector<Chunk> chunks = FindChunksFrom(/*tileId=*/nextTiles[0].Value(), /*inIndex=*/shapes[exit]);
    if (!chunks.empty()) chunks.back().JoinsExit = exit;  // the last one in the list is right behind this exit
    return chunks;
  }

 private:
  // Chooses the pieces of the board (chunks) from the tile `tileId` up to the next boss or fork, and returns the
  // farthest first. The same tiles can lie on roads of different shapes (variants). The road before ends in the shape
  // with the number `inIndex`, so the new one has to begin in this shape. Returns an empty list if none fits.
  std::vector<Chunk> FindChunksFrom(int tileId, int inIndex) {
    // If the search has already been here, it has found nothing that fits. Otherwise, it would have ended.
    const bool isFirstTry = _tried.emplace(tileId, inIndex).second;
    if (!isFirstTry) return {};

    const std::vector<int> tiles = _graph.GetChunkTiles(tileId);
    const bool isComplete = _graph.GetChunkTilesLeft(tiles.back()) <= 0;
    if (!isComplete) return {};  // its last tiles don't exist yet, because the path grows while the player walks
    return TryVariants(_graph.GetChunkType(tileId), tiles, inIndex);
  }

  // Chooses a variant whose road continues the road before it, and after which other chunks fit as well. Returns this
  // chunk and those after it, the farthest first.
  std::vector<Chunk> TryVariants(Shared::ChunkType type, const std::vector<int>& tiles, int inIndex) {
    // Not all ordinary pieces of road (Default) should look the same.
    const auto& variants = _factory.GetChunksData(type);
    std::size_t first = 0;
    if (type == Shared::ChunkType::Default && !variants.empty()) first = _random() % variants.size();

    for (std::size_t i = 0; i < variants.size(); ++i) {
      const ChunkData& variant = *variants[(first + i) % variants.size()];  // after the last one, go on with variant 0
      const bool fitsToChunkBefore = variant.InIndex == inIndex;
      if (!fitsToChunkBefore) continue;
      std::vector<Chunk> chunks = FindChunksWith(ChunkFactory::CreateChunk(type, variant, tiles));
      if (!chunks.empty()) return chunks;
    }
    return {};
  }

  // Returns this piece of the board (chunk) and those after it, up to the next boss or fork, the farthest first.
  // Returns an empty list if no other chunks fit after this one.
  std::vector<Chunk> FindChunksWith(Chunk chunk) {
    using enum Shared::ChunkType;
    const bool isBossOrFork = chunk.ChunkType == Boss || chunk.ChunkType == Crossroad;
    if (isBossOrFork) return {std::move(chunk)};  // no more chunks are needed after this one
    if (chunk.ChunkType != Default) {
      throw Framework::NotSupportedError(
          fmt::format("Chunk type '{}' not supported", Framework::EnumName(chunk.ChunkType)));
    }

    std::vector<Chunk> chunks = FindChunksAfter(chunk, /*exit=*/0);
    if (!chunks.empty()) chunks.push_back(std::move(chunk));
    return chunks;
  }

  const Shared::PathGraphData& _graph;
  const ChunkFactory& _factory;
  std::mt19937 _random;
  std::set<std::pair<int, int>> _tried;  // the arguments with which FindChunksFrom was called
};

ChunksManager::ChunksManager(PathDataProvider& path, PathAreaViewDescriptionProvider& area, ChunkFactory& factory,
                             PublicIdProvider& publicId, ChangePathModel& pathChange)
    : _graph(path.GetCurrentPath().GraphData),
      _area(area),
      _factory(factory),
      _publicId(publicId),
      _pathChange(pathChange) {
  // Choose new chunks at each step. The tile also changes when the player goes to another path. This board still exists
  // for a moment then, but must not react, because the tiles are already those of the new path.
  _tileObserver.emplace(_graph.CurrentTileIdData, [this] {
    if (!_pathChange.IsBoardStale) UpdateChunks();
  });
  // The version rises whenever the rules have added new tiles to the path.
  _versionObserver.emplace(_graph.Version, [this] { Grow(); });
}

Awaiter<> ChunksManager::ScopeStartAsync(CancellationToken) {
  if (_graph.Tiles.Count() > 0) UpdateChunks();
  co_return;
}

void ChunksManager::Dispose() {
  _tileObserver.reset();
  _versionObserver.reset();
}

// The seed depends only on the tile and the player, so two starts at the same place show the same road.
std::uint32_t ChunksManager::SeedFor(int tileId) const {
  return static_cast<std::uint32_t>(tileId + _publicId.GetPublicId());
}

// Called when the board has been loaded, and whenever the player has moved to another tile.
void ChunksManager::UpdateChunks() {
  if (!_area.AreaViewDescription()) throw Framework::InvalidOperationError("Area view description not loaded");
  const bool isFirstCall = !_graphRoot.Value();
  if (isFirstCall) {
    InitializeChunks();
    return;
  }

  Grow();  // if the player has just left a fork, chunks can be added on the way that was taken
  UpdateCurrentChunk();
  UpdateRoot();  // the root is the oldest chunk that still exists behind the player
}

// The player walks tile by tile, and so stands in the same chunk as before, or in one that follows it.
void ChunksManager::UpdateCurrentChunk() {
  const auto isCurrent = [&](const Chunk& chunk) { return chunk.Holds(_graph.CurrentTileId()); };
  const ChunkNode current = _currentChunkNode.Value();
  const bool hasLeftChunk = current && !isCurrent(current->Value);
  if (!hasLeftChunk) return;
  for (const ChunkNode& next : current->Children()) {
    if (isCurrent(next->Value)) _currentChunkNode.SetValue(next);
  }
}

// The rules remove old tiles behind the player, and so also whole chunks.
void ChunksManager::UpdateRoot() {
  const auto isRoot = [&](const Chunk& chunk) { return chunk.FirstTileId == _graph.RootTileId(); };
  const ChunkNode newRoot = _graphRoot.Value()->FindChild(isRoot);  // null if the root is still the same
  if (newRoot) _graphRoot.SetValue(newRoot);
}

void ChunksManager::InitializeChunks() {
  const ChunkNode first = ChooseFirstChunks();
  const bool hasMoreChunks = !first->Children().empty();
  _graphRoot.SetValue(first);
  _currentChunkNode.SetValue(FindChunkOfPlayer(first));

  _chunksInitialized.SetValue(true);           // PathViewManager now shows the chunks around the player
  if (hasMoreChunks) ChunksGenerated.Raise();  // chunks have been added after the first one
}

ChunkNode ChunksManager::FindChunkOfPlayer(const ChunkNode& first) const {
  const auto holdsPlayer = [&](const Chunk& chunk) { return chunk.Holds(_graph.CurrentTileId()); };
  return holdsPlayer(first->Value) ? first : first->FindChild(holdsPlayer);
}

// Returns the oldest chunk (the root), whose children are the next chunks.
ChunkNode ChunksManager::ChooseFirstChunks() {
  const int rootTile = _graph.RootTileId();
  const Shared::ChunkType type = _graph.GetChunkType(rootTile);
  std::vector<const ChunkData*> candidates = _factory.GetChunksData(type);
  if (candidates.empty()) throw Framework::InvalidOperationError("The area has no chunk to begin with");

  // Try the variants of the first chunk in a random order, until other chunks fit after one of them. If they never fit,
  // keep the last variant.
  std::mt19937 random(SeedFor(rootTile));
  ChunkNode root;
  while (!candidates.empty()) {
    const auto pick = candidates.begin() + static_cast<std::ptrdiff_t>(random() % candidates.size());
    const ChunkData& variant = **pick;
    candidates.erase(pick);

    root = std::make_shared<GraphNode<Chunk>>(ChunkFactory::CreateChunk(type, variant, _graph.GetChunkTiles(rootTile)));
    _lastChunk = root;  // GenerateChunksAhead adds the other chunks after _lastChunk
    const bool doOthersFit = GenerateChunksAhead();
    if (doOthersFit) break;
  }
  return root;
}

void ChunksManager::Grow() {
  const bool canGrow = _lastChunk && !_pathChange.IsBoardStale;
  if (canGrow && GenerateChunksAhead()) ChunksGenerated.Raise();
}

// Adds chunks as far as the path has tiles already, but not after a fork whose way the player hasn't chosen yet.
bool ChunksManager::GenerateChunksAhead() {
  const ChunkNode lastBefore = _lastChunk;
  while (true) {
    const Chunk& last = _lastChunk->Value;
    const std::optional<std::size_t> exit = ExitTaken(last);
    if (!exit) break;  // the player hasn't left this fork yet

    // Add the chunks up to the next boss or fork.
    VariantSearch search(_graph, _factory, SeedFor(last.FirstTileId));
    std::vector<Chunk> chunks = search.FindChunksAfter(last, *exit);
    if (chunks.empty()) break;  // the path doesn't have the next tiles yet, or the area has no chunks that fit there
    _lastChunk = AddAfter(_lastChunk, std::move(chunks));
  }
  return _lastChunk != lastBefore;
}

// `chunks` begins with the farthest one. Returns the new last chunk.
ChunkNode ChunksManager::AddAfter(ChunkNode last, std::vector<Chunk> chunks) {
  for (Chunk& next : std::views::reverse(chunks)) last = last->AddChild(std::move(next));
  return last;
}

// Returns an index of ExitTiles, or std::nullopt until the player has taken one of the ways of a fork.
std::optional<std::size_t> ChunksManager::ExitTaken(const Chunk& chunk) const {
  const bool hasFork = chunk.ExitTiles.size() > 1;
  if (!hasFork) return 0;

  const int fork = chunk.FirstTileId;  // a fork is always the first tile of its chunk
  const std::optional<int> firstStep = TileAfterFork(fork);
  if (!firstStep) return std::nullopt;

  for (std::size_t exit = 0; exit < chunk.ExitTiles.size(); ++exit) {
    const bool leadsToExit = !_graph.GetReversedPathBetweenRecursively(*firstStep, chunk.ExitTiles[exit]).empty();
    if (leadsToExit) return exit;
  }
  return std::nullopt;  // never reached, because each way has its exit
}

// The rules only remember the choice at the last fork, so the choice is found out from the player's present tile.
std::optional<int> ChunksManager::TileAfterFork(int forkTileId) const {
  // If the player has gone from the fork 7 over the tile 8 to the tile 9, the list is 9, 8, 7. It is just 7 if the
  // player still stands at the fork, and empty if the player hasn't come there yet.
  const std::vector<int> wayBack = _graph.GetReversedPathBetweenRecursively(forkTileId, _graph.CurrentTileId());
  const bool hasLeftFork = wayBack.size() >= 2;
  if (!hasLeftFork) return std::nullopt;
  return wayBack[wayBack.size() - 2];  // 8 in the example
}

}  // namespace Zendrik::Game
