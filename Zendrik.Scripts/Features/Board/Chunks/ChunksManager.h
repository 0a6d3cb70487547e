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

// Chooses a variant for every chunk of the path: a chain that grows with the tiles ahead, along the branches that were
// taken, and is cut off with the tiles behind. The same player gets the same variants for the same tiles.
//
// It grows by runs, which end with the chunk of a boss or a crossroad.
class ChunksManager : public IScopeStarter<PathInstaller>, public IDisposable {
 public:
  ChunksManager(PathDataProvider& path, PathAreaViewDescriptionProvider& area, ChunkFactory& factory,
                PublicIdProvider& publicId, ChangePathModel& pathChange);

  // The oldest that is kept, and the one that the player stands in; null until they are initialized.
  const Tools::Property<ChunkNode>& GraphRoot() const { return _graphRoot; }
  const Tools::Property<ChunkNode>& CurrentChunkNode() const { return _currentChunkNode; }
  const Tools::Property<bool>& ChunksInitialized() const { return _chunksInitialized; }
  Framework::Event<> ChunksGenerated;

  void UpdateChunks();

  Awaiter<> ScopeStartAsync(CancellationToken token) override;
  void Dispose() override;

 private:
  class RunSearch;

  void InitializeChunks();
  void Grow();
  // False when nothing could be added.
  bool GenerateChunksAhead();
  std::optional<std::size_t> ExitTaken(const Chunk& chunk) const;
  std::uint32_t SeedFor(int tileId) const;

  Shared::PathGraphData& _graph;
  PathAreaViewDescriptionProvider& _area;
  ChunkFactory& _factory;
  PublicIdProvider& _publicId;
  ChangePathModel& _pathChange;
  Tools::Property<ChunkNode> _graphRoot, _currentChunkNode;
  Tools::Property<bool> _chunksInitialized;
  ChunkNode _lastChunk;
  std::optional<Shared::SharedDataObserver> _tileObserver, _versionObserver;
};

}  // namespace Zendrik::Game
