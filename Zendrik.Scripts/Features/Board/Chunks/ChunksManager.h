#pragma once

#include <optional>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Features/Board/Chunks/Chunk.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Shared {
class PathGraphData;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

class PathDataProvider;
class PublicIdProvider;
struct ChangePathModel;

// Chooses a variant for each chunk of the path. Chunks are added as soon as the path gets new tiles ahead of the
// player, and removed when the tiles are removed behind the player. After a restart, the variants may be others.
//
// Not every variant fits after every other, so the variants are chosen for several chunks at once: up to the next boss
// or fork. The chunks after a fork are chosen when the player has taken one of its ways.
class ChunksManager : public IScopeStarter<PathInstaller>, public IDisposable {
 public:
  ChunksManager(PathDataProvider& path, PathAreaViewDescriptionProvider& area, ChunkFactory& factory,
                PublicIdProvider& publicId, ChangePathModel& pathChange);

  // GraphRoot is the oldest chunk that still exists, and CurrentChunkNode the one in which the player stands. Both are
  // null until ChunksInitialized is true.
  const Tools::Property<ChunkNode>& GraphRoot() const { return _graphRoot; }
  const Tools::Property<ChunkNode>& CurrentChunkNode() const { return _currentChunkNode; }
  const Tools::Property<bool>& ChunksInitialized() const { return _chunksInitialized; }
  Framework::Event<> ChunksGenerated;

  // Adds chunks ahead of the player, and finds out in which chunk the player stands now.
  void UpdateChunks();

  Awaiter<> ScopeStartAsync(CancellationToken token) override;
  void Dispose() override;

 private:
  class VariantSearch;

  void InitializeChunks();
  ChunkNode FindChunkOfPlayer(const ChunkNode& first) const;
  ChunkNode ChooseFirstChunks();
  void Grow();
  void UpdateCurrentChunk();
  void UpdateRoot();
  bool GenerateChunksAhead();
  static ChunkNode AddAfter(ChunkNode last, std::vector<Chunk> chunks);
  std::optional<std::size_t> ExitTaken(const Chunk& chunk) const;
  std::optional<int> TileAfterFork(int forkTileId) const;
  std::uint32_t SeedFor(int tileId) const;

  Shared::PathGraphData& _graph;
  PathAreaViewDescriptionProvider& _area;
  ChunkFactory& _factory;
  PublicIdProvider& _publicId;
  ChangePathModel& _pathChange;
  Tools::Property<ChunkNode> _graphRoot, _currentChunkNode;
  Tools::Property<bool> _chunksInitialized;
  ChunkNode _lastChunk;  // the one after which GenerateChunksAhead adds further chunks
  std::optional<Shared::SharedDataObserver> _tileObserver, _versionObserver;
};

}  // namespace Zendrik::Game
