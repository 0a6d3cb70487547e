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

// Shows the chunks of the path near the player, each at the exit of the one before it, and finds the views of their
// tiles.
class PathViewManager : public IDisposable {
 public:
  // How many chunks are shown besides the one in which the player stands.
  static constexpr std::size_t VisibleChunksBehind = 1;
  int VisibleChunksAhead = 2;

  PathViewManager(ChunksManager& chunks, PathDataProvider& path, ChunkViewFactory& factory,
                  NavigationSystem& navigation);

  std::vector<ChunkView*> CurrentChunkViews() const;
  // TryGetTileView returns null if the tile isn't shown at the moment. The other two functions throw an
  // InvalidOperationError in this case.
  TileViewPtr TryGetTileView(int tileId) const;
  TileViewPtr GetTileView(int tileId) const;
  TileViewPtr GetCurrentTileView() const;
  // Returns the tile that comes `viewTileOffset` steps after the given one: the camera looks at it. Doesn't go beyond a
  // fork, or beyond the last tile that is shown.
  TileViewPtr GetLastVisibleTile(TileViewPtr tile, int viewTileOffset) const;
  // Returns the positions of the tiles after the given one whose distance from it is between `nearest` and `farthest`.
  // The farthest one comes first, so that an enemy can walk along them towards the tile. At a fork, the left way is
  // taken.
  std::vector<Vector3> GetWayTo(const TileView& tile, float nearest, float farthest) const;

  // Show and hide all tiles that the player hasn't passed yet.
  void Show() const;
  void Hide() const;

  // Mark tiles as passed, and remove what stands on them. DisableTilesBefore does this up to the given tile, and
  // DisableTilesAfter from this tile on, both within the chunk in which the player stands. The tiles of all earlier
  // chunks are marked as well. Without an id, the player's own tile is taken.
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
  std::map<int, std::unique_ptr<ChunkView>> _views;  // the chunks that are shown, by the id of their first tile
  std::vector<Framework::Subscription> _subscriptions;
};

}  // namespace Zendrik::Game
