#include "Zendrik.Scripts/Features/Board/Chunks/ChunksManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>
#include <set>

#include "Orvane.Framework/Text/EnumName.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/Features/Board/Loading/ChangePathModel.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathDataProvider.h"
#include "Zendrik.Scripts/Session/Lobby/PublicIdProvider.h"

namespace Zendrik::Game {

const Services<ChunksManager> services;

// Finds variants of chunks that fit together, from one chunk up to the next boss or fork.
class ChunksManager::RunSearch {
 public:
  RunSearch(const Shared::PathGraphData& graph, const ChunkFactory& factory, std::uint32_t seed)
      : _graph(graph), _factory(factory), _random(seed) {}

  // What follows an exit of the chunk, the last one first. Empty when the tiles are not laid that far, or nothing fits.
  std::vector<Chunk> After(const Chunk& chunk, std::size_t exit) {
    const auto& next = _graph.Tiles[chunk.ExitTiles[exit]].Children;
    if (next.Count() != 1) return {};
    if (exit >= chunk.ChunkData->OutIndex.size()) throw Framework::IndexError();
    std::vector<Chunk> run = From(next[0].Value(), chunk.ChunkData->OutIndex[exit]);
    if (!run.empty()) run.back().JoinsExit = exit;
    return run;
  }

 private:
  std::vector<Chunk> From(int tileId, int inIndex) {
    using enum Shared::ChunkType;
    // It has failed before; without this a hopeless search would try every combination.
    if (!_tried.emplace(tileId, inIndex).second) return {};
    const std::vector<int> tiles = _graph.GetChunkTiles(tileId);
    if (_graph.GetChunkTilesLeft(tiles.back()) > 0) return {};
    const Shared::ChunkType type = _graph.GetChunkType(tileId);
    const auto& variants = _factory.GetChunksData(type);

    const std::size_t shift = type == Default && !variants.empty() ? _random() % variants.size() : 0;
    for (std::size_t i = 0; i < variants.size(); ++i) {
      const ChunkData& variant = *variants[(shift + i) % variants.size()];
      if (variant.InIndex != inIndex) continue;
      Chunk chunk = ChunkFactory::CreateChunk(type, variant, tiles);
      if (type == Boss || type == Crossroad) return {std::move(chunk)};
      if (type != Default) {
        throw Framework::NotSupportedError(fmt::format("Chunk type '{}' not supported", Framework::EnumName(type)));
      }
      if (std::vector<Chunk> run = After(chunk, 0); !run.empty()) {
        run.push_back(std::move(chunk));
        return run;
      }
    }
    return {};
  }

  const Shared::PathGraphData& _graph;
  const ChunkFactory& _factory;
  std::mt19937 _random;
  std::set<std::pair<int, int>> _tried;
};

ChunksManager::ChunksManager(PathDataProvider& path, PathAreaViewDescriptionProvider& area, ChunkFactory& factory,
                             PublicIdProvider& publicId, ChangePathModel& pathChange)
    : _graph(path.GetCurrentPath().GraphData),
      _area(area),
      _factory(factory),
      _publicId(publicId),
      _pathChange(pathChange) {
  // The tiles of the next path are laid before this scope is closed.
  _tileObserver.emplace(_graph.CurrentTileIdData, [this] {
    if (!_pathChange.IsBoardStale) UpdateChunks();
  });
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

std::uint32_t ChunksManager::SeedFor(int tileId) const {
  return static_cast<std::uint32_t>(tileId + _publicId.GetPublicId());
}

void ChunksManager::UpdateChunks() {
  if (!_area.AreaViewDescription()) throw Framework::InvalidOperationError("Area view description not loaded");
  if (!_graphRoot.Value()) return InitializeChunks();

  // The step off a fork tells which way the road goes on.
  Grow();

  const auto isCurrent = [&](const Chunk& chunk) { return chunk.Holds(_graph.CurrentTileId()); };
  if (const ChunkNode current = _currentChunkNode.Value(); current && !isCurrent(current->Value)) {
    for (const ChunkNode& next : current->Children()) {
      if (isCurrent(next->Value)) _currentChunkNode.SetValue(next);
    }
  }
  const auto isRoot = [&](const Chunk& chunk) { return chunk.FirstTileId == _graph.RootTileId(); };
  if (const ChunkNode root = _graphRoot.Value()->FindChild(isRoot)) _graphRoot.SetValue(root);
}

void ChunksManager::InitializeChunks() {
  const int rootTile = _graph.RootTileId();
  const Shared::ChunkType type = _graph.GetChunkType(rootTile);
  std::vector<const ChunkData*> candidates = _factory.GetChunksData(type);
  if (candidates.empty()) throw Framework::InvalidOperationError("The area has no chunk to begin with");

  std::mt19937 random(SeedFor(rootTile));
  ChunkNode root;
  bool hasGrown = false;
  while (!candidates.empty() && !hasGrown) {
    const auto pick = candidates.begin() + static_cast<std::ptrdiff_t>(random() % candidates.size());
    root = std::make_shared<GraphNode<Chunk>>(ChunkFactory::CreateChunk(type, **pick, _graph.GetChunkTiles(rootTile)));
    _lastChunk = root;
    hasGrown = GenerateChunksAhead();
    candidates.erase(pick);
  }

  const auto isCurrent = [&](const Chunk& chunk) { return chunk.Holds(_graph.CurrentTileId()); };
  _graphRoot.SetValue(root);
  _currentChunkNode.SetValue(isCurrent(root->Value) ? root : root->FindChild(isCurrent));
  _chunksInitialized.SetValue(true);
  if (hasGrown) ChunksGenerated.Raise();
}

void ChunksManager::Grow() {
  if (_lastChunk && !_pathChange.IsBoardStale && GenerateChunksAhead()) ChunksGenerated.Raise();
}

bool ChunksManager::GenerateChunksAhead() {
  const ChunkNode before = _lastChunk;
  while (const std::optional<std::size_t> exit = ExitTaken(_lastChunk->Value)) {
    const Chunk& last = _lastChunk->Value;
    std::vector<Chunk> run = RunSearch(_graph, _factory, SeedFor(last.FirstTileId)).After(last, *exit);
    if (run.empty()) break;
    for (; !run.empty(); run.pop_back()) _lastChunk = _lastChunk->AddChild(std::move(run.back()));
  }
  return _lastChunk != before;
}

// The state keeps the choice at the last fork only; where the player stands tells that at every fork behind.
std::optional<std::size_t> ChunksManager::ExitTaken(const Chunk& chunk) const {
  if (chunk.ExitTiles.size() == 1) return 0;
  const std::vector<int> walked = _graph.GetReversedPathBetweenRecursively(chunk.FirstTileId, _graph.CurrentTileId());
  if (walked.size() < 2) return std::nullopt;
  const int branch = walked[walked.size() - 2];
  for (std::size_t exit = 0; exit < chunk.ExitTiles.size(); ++exit) {
    if (!_graph.GetReversedPathBetweenRecursively(branch, chunk.ExitTiles[exit]).empty()) return exit;
  }
  return std::nullopt;
}

}  // namespace Zendrik::Game
