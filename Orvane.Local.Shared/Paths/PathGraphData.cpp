#include "Orvane.Local.Shared/Paths/PathGraphData.h"

#include <fmt/format.h>

#include <algorithm>
#include <unordered_set>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"

namespace Zendrik::Shared {
namespace {

constexpr int MaxDistance = 500;

}  // namespace

TileNodeData::TileNodeData(const Enum<TileDescription>& tiles)
    : Tile(*this, "description", tiles), EndOfFork(*this, "endOfFork", tiles) {}

void TileNodeData::Init(const TileDescription& tile, int chunkStartTile, const ForkTileDescription* endOfFork,
                        int endVariantIndex) {
  if (Tile.Value()) throw Framework::InvalidOperationError("Node already initialized");
  EndOfFork.SetValue(endOfFork);
  EndVariantIndex.SetValue(endVariantIndex);
  ChunkStartTileId.SetValue(chunkStartTile);
  Tile.SetValue(&tile);
}

const Reward* TileNodeData::GetEndForkVariantReward() const {
  const auto* fork = EndOfFork.Value() ? EndOfFork.Value()->AsFork() : nullptr;
  return fork ? fork->GetVariant(EndVariantIndex.Value()).EndReward.get() : nullptr;
}

PathGraphData::PathGraphData(const Metadata& metadata)
    : Tiles(*this, "tiles", MaxInt, {MinTileIndex, MaxInt},
            [&tiles = metadata.Tiles.Enum()](int) { return TileNodeData(tiles); }) {}

bool PathGraphData::TryReadBinary(Framework::BinaryReadStream& stream, Framework::Replication::BinaryForm form) {
  return CompositeData::TryReadBinary(stream, form) && IsTree();
}

bool PathGraphData::TryReadValue(const Framework::IValue& value) {
  return CompositeData::TryReadValue(value) && IsTree();
}

bool PathGraphData::IsTree() const {
  struct Place {
    int Id, ParentsChunk, Distance;
  };
  std::vector<Place> places;
  if (Tiles.Count() > 0) places.push_back({RootTileId(), RootTileId(), 0});
  std::unordered_set<int> met;
  for (std::size_t i = 0; i < places.size(); ++i) {
    const auto [id, parentsChunk, distance] = places[i];
    const TileNodeData* node = Tiles.TryGetValue(id);
    if (!node || !node->Tile.Value() || distance > MaxDistance || !met.insert(id).second) return false;
    const int chunk = node->ChunkStartTileId.Value();
    if (chunk != id && chunk != parentsChunk) return false;
    for (const IntData& child : node->Children) places.push_back({child.Value(), chunk, distance + 1});
  }
  return met.empty() || met.contains(CurrentTileId());
}

const TileDescription* PathGraphData::GetTile(int tileId) const {
  const TileNodeData* node = Tiles.TryGetValue(tileId);
  return node ? node->Tile.Value() : nullptr;
}

ChunkType PathGraphData::ChunkTypeOf(int tileId) const {
  if (const TileDescription* tile = Tiles[tileId].Tile.Value()) return tile->ChunkType;
  throw Framework::InvalidOperationError(fmt::format("Tile {} has no description", tileId));
}

int PathGraphData::ChunkLengthFrom(int chunkStartId) const {
  const TileDescription* tile = Tiles[chunkStartId].Tile.Value();
  return tile && tile->AsFork() ? tile->AsFork()->ChunkLength : DefaultChunkLength;
}

int PathGraphData::NewTileId() {
  const int id = NextTileId.Value();
  NextTileId.SetValue(id == MaxInt ? 0 : id + 1);
  return id;
}

int PathGraphData::AddStartTile(const TileDescription& tile) {
  if (Tiles.Count() > 0) throw Framework::InvalidOperationError("Path already has tiles");
  const int id = NewTileId();
  Tiles.Add(id).Init(tile, id, nullptr, -1);
  RootTileIdData.SetValue(id);
  CurrentTileIdData.SetValue(id);
  return id;
}

int PathGraphData::AddTile(int parent, const TileDescription& tile, const ForkTileDescription* forkTile,
                           int forkVariantIndex) {
  TileNodeData& parentNode = Tiles[parent];
  const int id = NewTileId();
  TileNodeData& node = Tiles.Add(id);
  parentNode.AddChild(id);

  const int chunkStart = parentNode.ChunkStartTileId.Value();
  const bool startsChunk = GetDistanceRecursively(chunkStart, id) == ChunkLengthFrom(chunkStart);
  node.Init(tile, startsChunk ? id : chunkStart, forkTile, forkVariantIndex);
  return id;
}

void PathGraphData::SetCurrentTile(int tileId) {
  TrySetSelectedChild(CurrentTileId(), tileId);
  CurrentTileIdData.SetValue(tileId);
  TrackProgress();
  StripPassedTiles(SavePathBehind);
}

void PathGraphData::TrySetSelectedChild(int currentTileId, int tileId) {
  const TileNodeData* current = Tiles.TryGetValue(currentTileId);
  if (!current || current->Children.Count() < 2) return;
  const std::vector<int> path = GetReversedPathBetweenRecursively(currentTileId, tileId);
  for (std::size_t i = 1; i < path.size(); ++i) {
    if (Tiles[path[i]].Children.Count() > 1) SelectedChild.SetValue(path[i - 1]);
  }
}

void PathGraphData::TrackProgress() {
  const bool onBoss = ChunkTypeOf(CurrentTileId()) == ChunkType::Boss;
  TilesPassedProgressData.SetValue(onBoss ? 0 : TilesPassedProgressData.Value() + 1);
}

// What stays begins with the chunk of the nearest special tile at or behind the player, from which the client can
// build the board again.
void PathGraphData::StripPassedTiles(int savePathBehind) {
  const std::vector<int> path = GetPathBehindReversed();
  if (std::ssize(path) <= savePathBehind) return;
  const auto special = std::ranges::find_if(path, [&](int id) { return ChunkTypeOf(id) != ChunkType::Default; });
  const auto anchor =
      std::find_if(special, path.end(), [&](int id) { return Tiles[id].ChunkStartTileId.Value() == id; });
  const std::ptrdiff_t kept = anchor - path.begin() + 1;
  if (kept >= savePathBehind && kept < std::ssize(path)) RemoveTileAndParents(anchor[1]);
}

void PathGraphData::RemoveTileAndParents(int tileId) {
  const TileNodeData* node = Tiles.TryGetValue(tileId);
  if (!node) throw Framework::ArgumentError(fmt::format("Node with the specified key '{}' does not exist.", tileId));
  const int firstChild = node->Children[0].Value();
  const bool isFork = node->Children.Count() > 1;

  if (tileId != RootTileId()) RemoveTileAndChildren(RootTileId(), tileId);
  Tiles.Remove(tileId);
  Tiles.CloseFreeSlots();
  RootTileIdData.SetValue(isFork && SelectedChild.Value() != NoSelectedChild ? SelectedChild.Value() : firstChild);
}

void PathGraphData::RemoveTileAndChildren(int tileId, int saveTile) {
  KeepRemoved keep;
  const TileNodeData& node = Tiles[tileId];
  Tiles.Remove(tileId);
  if (tileId == SelectedChild.Value()) SelectedChild.SetValue(NoSelectedChild);
  for (const IntData& child : node.Children) {
    if (child.Value() != saveTile) RemoveTileAndChildren(child.Value(), saveTile);
  }
}

void PathGraphData::Clear() {
  Tiles.Clear();
  SelectedChild.SetValue(NoSelectedChild);
  TilesPassedProgressData.SetValue(-1);
}

bool PathGraphData::AppendReversedPath(int fromId, int toId, std::vector<int>& path) const {
  bool found = fromId == toId;
  if (!found) {
    const auto& children = Tiles[fromId].Children;
    for (int i = 0; i < children.Count() && !found; ++i) found = AppendReversedPath(children[i].Value(), toId, path);
  }
  if (found) path.push_back(fromId);
  return found;
}

std::vector<int> PathGraphData::GetReversedPathBetweenRecursively(int fromId, int toId) const {
  std::vector<int> path;
  path.reserve(static_cast<std::size_t>(Tiles.Count()));
  AppendReversedPath(fromId, toId, path);
  return path;
}

std::vector<int> PathGraphData::GetPathBehindReversed() const {
  return GetReversedPathBetweenRecursively(RootTileId(), CurrentTileId());
}

int PathGraphData::GetDistanceRecursively(int fromId, int toId, int distance) const {
  if (fromId == toId) return distance;
  if (distance > MaxDistance) throw Framework::Error("Distance greater than 500");
  for (const IntData& child : Tiles[fromId].Children) {
    if (const int found = GetDistanceRecursively(child.Value(), toId, distance + 1); found != -1) return found;
  }
  return -1;
}

void PathGraphData::AppendLeafs(int tileId, int distance, std::vector<TileWithDistance>& leafs) const {
  const TileNodeData* node = Tiles.TryGetValue(tileId);
  if (!node) return;
  if (node->Children.Count() == 0) leafs.push_back({tileId, distance});
  for (const IntData& child : node->Children) AppendLeafs(child.Value(), distance + 1, leafs);
}

std::vector<TileWithDistance> PathGraphData::GetLeafsWithDistance() const {
  std::vector<TileWithDistance> leafs;
  AppendLeafs(CurrentTileId(), 0, leafs);
  return leafs;
}

std::vector<TileAhead> PathGraphData::GetTilesForwardWithDistance(int maxDistance) const {
  std::vector<TileAhead> tiles;
  if (maxDistance <= 0) return tiles;
  tiles.reserve(2 * static_cast<std::size_t>(std::min(maxDistance, Tiles.Count())));
  const auto appendChildren = [&](int tileId, int distance) {
    for (const IntData& child : Tiles[tileId].Children) {
      tiles.push_back({Tiles[child.Value()].Tile.Value(), distance, child.Value()});
    }
  };
  appendChildren(CurrentTileId(), 1);
  for (std::size_t i = 0; i < tiles.size() && tiles[i].Distance < maxDistance; ++i) {
    appendChildren(tiles[i].TileId, tiles[i].Distance + 1);
  }
  return tiles;
}

void PathGraphData::FillTilesBetweenRecursively(int fromId, std::optional<int> toId, std::vector<int>& tileIds) const {
  tileIds.push_back(fromId);
  if (toId == fromId) return;
  for (const IntData& child : Tiles[fromId].Children) FillTilesBetweenRecursively(child.Value(), toId, tileIds);
}

int PathGraphData::GetChunkTilesLeft(int tileId) const {
  const int chunkStart = Tiles[tileId].ChunkStartTileId.Value();
  return ChunkLengthFrom(chunkStart) - 1 - GetDistanceRecursively(chunkStart, tileId);
}

void PathGraphData::AppendChunkTiles(int tileId, int chunkStartId, std::vector<int>& tileIds) const {
  const TileNodeData& node = Tiles[tileId];
  if (node.ChunkStartTileId.Value() != chunkStartId) return;
  tileIds.push_back(tileId);
  for (const IntData& child : node.Children) AppendChunkTiles(child.Value(), chunkStartId, tileIds);
}

std::vector<int> PathGraphData::GetChunkTiles(int tileId) const {
  const int chunkStart = Tiles[tileId].ChunkStartTileId.Value();
  std::vector<int> tileIds;
  AppendChunkTiles(chunkStart, chunkStart, tileIds);
  return tileIds;
}

ChunkType PathGraphData::GetChunkType(int tileId) const {
  const int chunkStart = Tiles[tileId].ChunkStartTileId.Value();
  std::vector<int> queue{chunkStart};
  for (std::size_t i = 0; i < queue.size(); ++i) {
    if (const ChunkType type = ChunkTypeOf(queue[i]); type != ChunkType::Default) return type;
    for (const IntData& child : Tiles[queue[i]].Children) {
      if (Tiles[child.Value()].ChunkStartTileId.Value() == chunkStart) queue.push_back(child.Value());
    }
  }
  return ChunkType::Default;
}

}  // namespace Zendrik::Shared
