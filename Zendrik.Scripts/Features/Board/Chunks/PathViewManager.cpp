#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Tools/Reactive/Bind.h"
#include "Zendrik.Scripts/Features/Board/Chunks/ChunkContainer.h"
#include "Zendrik.Scripts/Features/Board/Chunks/ChunkViewFactory.h"
#include "Zendrik.Scripts/Features/Board/Chunks/ChunksManager.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathDataProvider.h"
#include "Zendrik.Scripts/World/Navigation/NavigationSystem.h"

namespace Zendrik::Game {

const Services<PathViewManager> services;

// From now on, the pieces of the board (chunks) near the player are shown. They change while the player walks.
PathViewManager::PathViewManager(ChunksManager& chunks, PathDataProvider& path, ChunkViewFactory& factory,
                                 NavigationSystem& navigation)
    : _chunks(chunks), _graph(path.GetCurrentPathGraphData()), _factory(factory), _navigation(navigation) {
  using Framework::On;
  _subscriptions.push_back(chunks.GraphRoot().Changed.Listen(On<&PathViewManager::OnRootChanged>(this)));
  _subscriptions.push_back(chunks.CurrentChunkNode().Changed.Listen(On<&PathViewManager::OnCurrentChunkChanged>(this)));
  _subscriptions.push_back(chunks.ChunksGenerated.Listen(On<&PathViewManager::OnChunksGenerated>(this)));

  // Unlike Listen, Bind also calls OnInitialized now, because the chunks may have been chosen already.
  _subscriptions.push_back(Tools::Bind(chunks.ChunksInitialized(), On<&PathViewManager::OnInitialized>(this)));
}

void PathViewManager::Dispose() {
  _subscriptions.clear();
  while (!_views.empty()) RemoveChunkView(_views.begin()->first);
}

// Shows the chunks around the player.
void PathViewManager::OnInitialized(const bool&, const bool& isInitialized) {
  if (!isInitialized) return;
  const ChunkNode& current = _chunks.CurrentChunkNode().Value();
  if (!current) throw Framework::InvalidOperationError("No chunk holds the current tile");
  _navigation->Clear();

  // Begin with the farthest chunk behind the player that is still shown. It lies at the scene's origin, and all others
  // are placed after it. In `wayBack`, the player's own chunk comes first, and the oldest one last.
  const std::vector<ChunkNode> wayBack = _chunks.GraphRoot().Value()->GetReversedPathTo(*current);
  const std::size_t chunksBehind = std::min(VisibleChunksBehind, wayBack.size() - 1);
  const ChunkNode& first = wayBack[chunksBehind];
  CreateChunkView(first->Value, {});
  ShowChunksAhead(*first, static_cast<int>(chunksBehind) + VisibleChunksAhead);
  _navigation->UpdateSurface();
}

void PathViewManager::OnChunksGenerated() {
  if (_views.empty()) return;
  ShowChunksAhead(*_chunks.CurrentChunkNode().Value(), VisibleChunksAhead);
  _navigation->UpdateSurface();
}

void PathViewManager::OnCurrentChunkChanged(const ChunkNode&, const ChunkNode& current) {
  if (_views.empty()) return;  // the board hasn't been shown yet, and OnInitialized will do that

  // Hide the old chunks first, so that their objects can be used again for the new chunks. In `wayBack`, the player's
  // own chunk comes first, and the oldest one last.
  const std::vector<ChunkNode> wayBack = _chunks.GraphRoot().Value()->GetReversedPathTo(*current);
  for (std::size_t i = VisibleChunksBehind + 1; i < wayBack.size(); ++i) RemoveChunkView(wayBack[i]->Value.FirstTileId);
  ShowChunksAhead(*current, VisibleChunksAhead);
  _navigation->UpdateSurface();
}

// `before` was the first chunk of the path until now, and `root` is the first one that is left.
void PathViewManager::OnRootChanged(const ChunkNode& before, const ChunkNode& root) {
  if (_views.empty()) return;
  for (const ChunkNode& removed : before->GetNodesBetween(*root)) RemoveChunkView(removed->Value.FirstTileId);
  RemoveChunkView(before->Value.FirstTileId);
  _navigation->UpdateSurface();
}

ChunkView* PathViewManager::ViewOf(const Chunk& chunk) const {
  const auto found = _views.find(chunk.FirstTileId);
  return found == _views.end() ? nullptr : found->second.get();
}

void PathViewManager::CreateChunkView(const Chunk& chunk, const Vector3& position) {
  std::unique_ptr<ChunkView> created = _factory.Create(chunk, position);
  const ChunkView& view = *created;
  _views[chunk.FirstTileId] = std::move(created);

  const LandingChunkContainer& container = *view.Container();
  if (!container.NavMesh) throw Framework::FormatError("Chunk info does not contain NavMesh " + container.Name());
  _navigation->Add(container.NavMesh->SharedMesh.Get(), position, view.Id());
  view.Show();
}

// `node` must be shown already. With a distance of 2, shows the next chunk and the one after that.
void PathViewManager::ShowChunksAhead(const GraphNode<Chunk>& node, int distance) {
  if (distance <= 0) return;
  const auto& exits = ViewOf(node.Value)->Container()->EndPointChunk;
  for (const ChunkNode& next : node.Children()) {
    const std::size_t exit = next->Value.JoinsExit;  // the index of the exit that leads to the next chunk
    if (exit >= exits.size()) throw Framework::IndexError();
    const bool isShown = ViewOf(next->Value) != nullptr;
    if (!isShown) CreateChunkView(next->Value, /*position=*/exits[exit]->Position());
    ShowChunksAhead(*next, distance - 1);
  }
}

void PathViewManager::RemoveChunkView(int firstTileId) {
  const auto removed = _views.extract(firstTileId);
  if (removed && _navigation) _navigation->Remove(removed.mapped()->Id());  // characters can no longer walk there
}

std::vector<ChunkView*> PathViewManager::CurrentChunkViews() const {
  std::vector<ChunkView*> views;
  for (const auto& [firstTile, view] : _views) views.push_back(view.get());
  return views;
}

TileViewPtr PathViewManager::TryGetTileView(int tileId) const {
  for (const auto& [firstTile, view] : _views) {
    if (TileViewPtr tile = view->TryGetTileView(tileId)) return tile;
  }
  return nullptr;
}

TileViewPtr PathViewManager::GetTileView(int tileId) const {
  if (TileViewPtr tile = TryGetTileView(tileId)) return tile;
  throw Framework::InvalidOperationError(fmt::format("Tile view '{}' not found", tileId));
}

TileViewPtr PathViewManager::GetCurrentTileView() const {
  const ChunkNode& current = _chunks.CurrentChunkNode().Value();
  const ChunkView* const view = current ? ViewOf(current->Value) : nullptr;
  if (!view) throw Framework::InvalidOperationError("Current chunk view is null");
  if (TileViewPtr tile = view->TryGetTileView(_graph.CurrentTileId())) return tile;
  throw Framework::InvalidOperationError(fmt::format("Current tile view '{}' not found", _graph.CurrentTileId()));
}

// Returns the tile at which the camera should look.
TileViewPtr PathViewManager::GetLastVisibleTile(TileViewPtr tile, int viewTileOffset) const {
  if (!_graph.GetTile(tile->TileId())) {
    throw Framework::InvalidOperationError(fmt::format("Tile '{}' not found", tile->TileId()));
  }
  for (int i = 0; i < viewTileOffset; ++i) {
    const auto& nextTiles = _graph.Tiles[tile->TileId()].Children;
    TileViewPtr next = nextTiles.Count() == 1 ? TryGetTileView(nextTiles[0].Value()) : nullptr;
    if (!next) break;  // this tile is a fork, or the last one that is shown
    tile = std::move(next);
  }
  return tile;
}

Vector3 PathViewManager::GetPointAhead(const TileViewPtr& tile, int viewTileOffset) const {
  const TileViewPtr last = GetLastVisibleTile(tile, viewTileOffset);
  return last == tile ? GetNextPosition(tile->TileId()).value_or(tile->Position()) : last->Position();
}

std::optional<Vector3> PathViewManager::GetNextPosition(int tileId) const {
  Vector3 sum;
  float count = 0;
  for (const auto& next : _graph.Tiles[tileId].Children) {
    const TileViewPtr view = TryGetTileView(next.Value());
    if (!view) continue;
    sum += view->Position();
    ++count;
  }
  if (count == 0) return std::nullopt;
  return sum / count;
}

// An enemy comes towards this tile along the road ahead. Returns the points of its way that lie between the two
// distances from the tile, the farthest first.
std::vector<Vector3> PathViewManager::GetWayTo(const TileView& tile, float nearest, float farthest) const {
  std::vector<Vector3> way;
  int tileId = tile.TileId();
  while (true) {
    const auto& nextTiles = _graph.Tiles[tileId].Children;
    const TileViewPtr next = nextTiles.Count() > 0 ? TryGetTileView(nextTiles[0].Value()) : nullptr;
    if (!next) break;
    const float distance = Distance(next->Position(), tile.Position());
    if (distance > farthest) break;
    if (distance >= nearest) way.insert(way.begin(), next->Position());
    tileId = next->TileId();
  }
  return way;
}

void PathViewManager::Show() const {
  for (const auto& [firstTile, view] : _views) view->Show();
}

void PathViewManager::Hide() const {
  for (const auto& [firstTile, view] : _views) view->Hide();
}

void PathViewManager::DisableTilesBefore(bool immediately, std::optional<int> tileId) const {
  const int first = _chunks.CurrentChunkNode().Value()->Value.FirstTileId;
  DisableTiles(first, tileId.value_or(_graph.CurrentTileId()), immediately);
}

void PathViewManager::DisableTilesAfter(bool immediately, std::optional<int> tileId) const {
  DisableTiles(tileId.value_or(_graph.CurrentTileId()), std::nullopt, immediately);
}

// Takes the colours from tiles that no longer matter. With `toId`, these are the tiles that the player has passed, up
// to this one. Without it, they are `fromId` and all tiles after it: the way of a fork that the player hasn't chosen.
void PathViewManager::DisableTiles(int fromId, std::optional<int> toId, bool immediately) const {
  std::vector<int> tilesBetween;
  _graph.FillTilesBetweenRecursively(fromId, toId, tilesBetween);

  // In the earlier pieces of the board (chunks), the player has passed all tiles.
  const ChunkNode& current = _chunks.CurrentChunkNode().Value();
  for (const ChunkNode& chunk : _chunks.GraphRoot().Value()->GetReversedPathTo(*current)) {
    const ChunkView* const view = ViewOf(chunk->Value);
    if (!view) continue;  // this chunk isn't shown any more
    const std::vector<int>& disabled = chunk == current ? tilesBetween : chunk->Value.TileIndices;
    view->DisableTiles(disabled, immediately);
  }
}

}  // namespace Zendrik::Game
