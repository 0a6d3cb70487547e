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

PathViewManager::PathViewManager(ChunksManager& chunks, PathDataProvider& path, ChunkViewFactory& factory,
                                 NavigationSystem& navigation)
    : _chunks(chunks), _graph(path.GetCurrentPathGraphData()), _factory(factory), _navigation(navigation) {
  using Framework::On;
  _subscriptions.push_back(chunks.GraphRoot().Changed.Listen(On<&PathViewManager::OnRootChanged>(this)));
  _subscriptions.push_back(chunks.CurrentChunkNode().Changed.Listen(On<&PathViewManager::OnCurrentChunkChanged>(this)));
  _subscriptions.push_back(chunks.ChunksGenerated.Listen(On<&PathViewManager::OnChunksGenerated>(this)));
  _subscriptions.push_back(Tools::Bind(chunks.ChunksInitialized(), On<&PathViewManager::OnInitialized>(this)));
}

void PathViewManager::Dispose() {
  _subscriptions.clear();
  while (!_views.empty()) RemoveChunkView(_views.begin()->first);
}

void PathViewManager::OnInitialized(const bool&, const bool& isInitialized) {
  if (!isInitialized) return;
  const ChunkNode& current = _chunks.CurrentChunkNode().Value();
  if (!current) throw Framework::InvalidOperationError("No chunk holds the current tile");
  _navigation->Clear();
  const std::vector<ChunkNode> behind = _chunks.GraphRoot().Value()->GetReversedPathTo(*current);
  const std::size_t first = std::min(VisibleChunksBehind, behind.size() - 1);
  CreateChunkView(behind[first]->Value, {});
  ShowChunksAhead(*behind[first], static_cast<int>(first) + VisibleChunksAhead);
  _navigation->UpdateSurface();
}

void PathViewManager::OnChunksGenerated() {
  if (_views.empty()) return;
  ShowChunksAhead(*_chunks.CurrentChunkNode().Value(), VisibleChunksAhead);
  _navigation->UpdateSurface();
}

void PathViewManager::OnCurrentChunkChanged(const ChunkNode&, const ChunkNode& current) {
  if (_views.empty()) return;
  // First, so that what they give back to the pools serves those ahead.
  const std::vector<ChunkNode> behind = _chunks.GraphRoot().Value()->GetReversedPathTo(*current);
  for (std::size_t i = VisibleChunksBehind + 1; i < behind.size(); ++i) RemoveChunkView(behind[i]->Value.FirstTileId);
  ShowChunksAhead(*current, VisibleChunksAhead);
  _navigation->UpdateSurface();
}

void PathViewManager::OnRootChanged(const ChunkNode& before, const ChunkNode& root) {
  if (_views.empty()) return;
  for (const ChunkNode& dropped : before->GetNodesBetween(*root)) RemoveChunkView(dropped->Value.FirstTileId);
  RemoveChunkView(before->Value.FirstTileId);
  _navigation->UpdateSurface();
}

ChunkView* PathViewManager::ViewOf(const Chunk& chunk) const {
  const auto found = _views.find(chunk.FirstTileId);
  return found == _views.end() ? nullptr : found->second.get();
}

void PathViewManager::CreateChunkView(const Chunk& chunk, const Vector3& position) {
  const ChunkView& view = *(_views[chunk.FirstTileId] = _factory.Create(chunk, position));
  const LandingChunkContainer& container = *view.Container();
  if (!container.NavMesh) throw Framework::FormatError("Chunk info does not contain NavMesh " + container.Name());
  _navigation->Add(container.NavMesh->SharedMesh.Get(), position, view.Id());
  view.Show();
}

void PathViewManager::ShowChunksAhead(const GraphNode<Chunk>& node, int distance) {
  if (distance <= 0) return;
  const auto& endPoints = ViewOf(node.Value)->Container()->EndPointChunk;
  for (const ChunkNode& next : node.Children()) {
    if (next->Value.JoinsExit >= endPoints.size()) throw Framework::IndexError();
    if (!ViewOf(next->Value)) CreateChunkView(next->Value, endPoints[next->Value.JoinsExit]->Position());
    ShowChunksAhead(*next, distance - 1);
  }
}

void PathViewManager::RemoveChunkView(int firstTileId) {
  const auto removed = _views.extract(firstTileId);
  if (removed && _navigation) _navigation->Remove(removed.mapped()->Id());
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

TileViewPtr PathViewManager::GetLastVisibleTile(TileViewPtr tile, int viewTileOffset) const {
  if (!_graph.GetTile(tile->TileId())) {
    throw Framework::InvalidOperationError(fmt::format("Tile '{}' not found", tile->TileId()));
  }
  for (int i = 0; i < viewTileOffset; ++i) {
    const auto& children = _graph.Tiles[tile->TileId()].Children;
    TileViewPtr next = children.Count() == 1 ? TryGetTileView(children[0].Value()) : nullptr;
    if (!next) break;
    tile = std::move(next);
  }
  return tile;
}

std::vector<Vector3> PathViewManager::GetWayTo(const TileView& tile, float nearest, float farthest) const {
  std::vector<Vector3> way;
  for (int id = tile.TileId();;) {
    const auto& children = _graph.Tiles[id].Children;
    const TileViewPtr next = children.Count() > 0 ? TryGetTileView(children[0].Value()) : nullptr;
    const float distance = next ? Distance(next->Position(), tile.Position()) : farthest + 1;
    if (distance > farthest) break;
    if (distance >= nearest) way.insert(way.begin(), next->Position());
    id = next->TileId();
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

void PathViewManager::DisableTiles(int fromId, std::optional<int> toId, bool immediately) const {
  const ChunkNode& current = _chunks.CurrentChunkNode().Value();
  std::vector<int> tileIds;
  _graph.FillTilesBetweenRecursively(fromId, toId, tileIds);
  for (const ChunkNode& node : _chunks.GraphRoot().Value()->GetReversedPathTo(*current)) {
    const ChunkView* const view = ViewOf(node->Value);
    if (view) view->DisableTiles(node == current ? tileIds : node->Value.TileIndices, immediately);
  }
}

}  // namespace Zendrik::Game
