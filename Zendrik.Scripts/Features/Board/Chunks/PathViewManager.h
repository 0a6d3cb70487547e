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

// Shows the chunks of the path that are near the player, and finds the view of a tile by the tile's id.
class PathViewManager : public IDisposable {
 public:
  // How many chunks are shown besides the one in which the player stands.
  static constexpr std::size_t VisibleChunksBehind = 1;
  int VisibleChunksAhead = 2;

  PathViewManager(ChunksManager& chunks, PathDataProvider& path, ChunkViewFactory& factory,
                  NavigationSystem& navigation);

  std::vector<ChunkView*> CurrentChunkViews() const;
  // If the tile isn't shown, TryGetTileView returns null, and the other two throw an InvalidOperationError.
  TileViewPtr TryGetTileView(int tileId) const;
  TileViewPtr GetTileView(int tileId) const;
  TileViewPtr GetCurrentTileView() const;
  // Returns the tile to which the camera should look: the one that comes `viewTileOffset` steps after `tile`. If a fork
  // or the last visible tile comes earlier, returns that one.
  TileViewPtr GetLastVisibleTile(TileViewPtr tile, int viewTileOffset) const;
  // Returns where that tile is. If `tile` itself is a fork, returns the middle of its ways.
  Vector3 GetPointAhead(const TileViewPtr& tile, int viewTileOffset) const;
  // Returns the position of the next tile, or the middle of both after a fork. It is empty if none is shown.
  std::optional<Vector3> GetNextPosition(int tileId) const;
  // Returns the positions of the tiles that come after the given tile, if their distance from it is between `nearest`
  // and `farthest`. The farthest position comes first, so that an enemy can walk from there towards the given tile. At
  // a fork, the left way is taken.
  std::vector<Vector3> GetWayTo(const TileView& tile, float nearest, float farthest) const;

  // Show and hide all tiles that the player hasn't passed yet.
  void Show() const;
  void Hide() const;

  // Mark tiles as passed, and remove what stands on them: DisableTilesBefore up to the given tile, and
  // DisableTilesAfter from the given tile on, such as on the way of a fork that the player hasn't taken. If no id is
  // given, the tile on which the player stands is meant.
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
