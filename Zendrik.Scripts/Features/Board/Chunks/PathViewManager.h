#pragma once

#include <map>
#include <optional>

#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Features/Board/Chunks/ChunkView.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Shared {
class PathGraphData;
}

namespace Zendrik::Game {

class ChunksManager;
class ChunkViewFactory;
class PathDataProvider;

// Keeps the chunks around the player in the scene, each at the exit that leads to it, and finds their tiles.
class PathViewManager : public IDisposable {
 public:
  static constexpr std::size_t VisibleChunksBehind = 1;
  int VisibleChunksAhead = 2;

  PathViewManager(ChunksManager& chunks, PathDataProvider& path, ChunkViewFactory& factory,
                  NavigationSystem& navigation);

  std::vector<ChunkView*> CurrentChunkViews() const;
  // Null for a tile that is not shown; the other two throw then.
  TileViewPtr TryGetTileView(int tileId) const;
  TileViewPtr GetTileView(int tileId) const;
  TileViewPtr GetCurrentTileView() const;
  // So many tiles further on, but not beyond a fork: where the camera looks.
  TileViewPtr GetLastVisibleTile(TileViewPtr tile, int viewTileOffset) const;
  // The places of the tiles ahead between these distances, from the last to the first. At a fork, those to the left.
  std::vector<Vector3> GetWayTo(const TileView& tile, float nearest, float farthest) const;

  // All tiles that are not passed.
  void Show() const;
  void Hide() const;

  // In the current chunk, up to the tile or from it on, and all of the chunks behind. Without an id, the current tile.
  void DisableTilesBefore(bool immediately, std::optional<int> tileId = {}) const;
  void DisableTilesAfter(bool immediately, std::optional<int> tileId = {}) const;

  void Dispose() override;

 private:
  void OnInitialized(const bool& before, const bool& isInitialized);
  void OnChunksGenerated();
  void OnCurrentChunkChanged(const ChunkNode& before, const ChunkNode& current);
  void OnRootChanged(const ChunkNode& before, const ChunkNode& root);

  ChunkView* ViewOf(const Chunk& chunk) const;
  void CreateChunkView(const Chunk& chunk, const Vector3& position);
  void ShowChunksAhead(const GraphNode<Chunk>& node, int distance);
  void RemoveChunkView(int firstTileId);
  void DisableTiles(int fromId, std::optional<int> toId, bool immediately) const;

  ChunksManager& _chunks;
  const Shared::PathGraphData& _graph;
  ChunkViewFactory& _factory;
  Ref<NavigationSystem> _navigation;
  std::map<int, std::unique_ptr<ChunkView>> _views;  // by their first tiles
  std::vector<Framework::Subscription> _subscriptions;
};

}  // namespace Zendrik::Game
