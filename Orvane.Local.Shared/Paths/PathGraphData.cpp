#include "Orvane.Local.Shared/Paths/PathGraphData.h"

#include <fmt/format.h>

#include <algorithm>
#include <unordered_set>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"

namespace Zendrik::Shared {
namespace {

// If a way between two tiles is longer, the path must lead in a circle.
constexpr int MaxDistance = 500;

}  // namespace

TileNodeData::TileNodeData(const Enum<TileDescription>& tiles)
    : Tile(*this, "description", tiles), EndOfFork(*this, "endOfFork", tiles) {}

// If a branch of a fork ends with the tile, `endOfFork` is this fork, and `endVariantIndex` the index of the branch.
void TileNodeData::Init(const TileDescription& tile, int chunkStartTile, const ForkTileDescription* endOfFork,
                        int endVariantIndex) {
  if (Tile.Value()) throw Framework::InvalidOperationError("Node already initialized");
  EndOfFork.SetValue(endOfFork);
  EndVariantIndex.SetValue(endVariantIndex);
  ChunkStartTileId.SetValue(chunkStartTile);
  Tile.SetValue(&tile);
}

const Reward* TileNodeData::GetEndForkVariantReward() const {
  const TileDescription* const tile = EndOfFork.Value();
  const ForkTileDescription* const fork = tile ? tile->AsFork() : nullptr;
  if (!fork) return nullptr;
  return fork->GetVariant(EndVariantIndex.Value()).EndReward.get();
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

// Returns whether the tiles are linked as they should be, which may not be so in a damaged state. From the first tile
// on, all tiles must exist, and no two ways may lead to the same tile. The player must be on one of them.
bool PathGraphData::IsTree() const {
  struct Place {
    int Id, ParentsChunk, Distance;
  };
  std::vector<Place> places;
  if (Tiles.Count() > 0) places.push_back({.Id = RootTileId(), .ParentsChunk = RootTileId(), .Distance = 0});

  // The loop goes through the list while the list grows, because each tile appends those that come after it.
  std::unordered_set<int> met;
  for (std::size_t i = 0; i < places.size(); ++i) {
    const auto [id, parentsChunk, distance] = places[i];
    const TileNodeData* const node = Tiles.TryGetValue(id);
    const bool exists = node && node->Tile.Value();
    if (!exists || distance > MaxDistance) return false;  // no real path is that long

    const bool isNew = met.insert(id).second;
    if (!isNew) return false;  // two ways lead to this tile, or the path leads in a circle

    // Each tile must either begin a chunk, or belong to the same chunk as the tile before it.
    const int chunk = node->ChunkStartTileId.Value();
    if (chunk != id && chunk != parentsChunk) return false;

    for (const IntData& child : node->Children) {
      places.push_back({.Id = child.Value(), .ParentsChunk = chunk, .Distance = distance + 1});
    }
  }
  const bool isEmpty = met.empty();
  return isEmpty || met.contains(CurrentTileId());
}

const TileDescription* PathGraphData::GetTile(int tileId) const {
  const TileNodeData* node = Tiles.TryGetValue(tileId);
  return node ? node->Tile.Value() : nullptr;
}

// Most tiles are Default: only special ones, such as a boss, give their chunk a type.
ChunkType PathGraphData::ChunkTypeOf(int tileId) const {
  const TileDescription* const tile = Tiles[tileId].Tile.Value();
  if (!tile) throw Framework::InvalidOperationError(fmt::format("Tile {} has no description", tileId));
  return tile->ChunkType;
}

// A chunk is a group of mostly six tiles, but each fork says how long its own chunk is.
int PathGraphData::ChunkLengthFrom(int chunkStartId) const {
  const TileDescription* const tile = Tiles[chunkStartId].Tile.Value();
  const ForkTileDescription* const fork = tile ? tile->AsFork() : nullptr;
  return fork ? fork->ChunkLength : DefaultChunkLength;
}

int PathGraphData::NewTileId() {
  const int id = NextTileId.Value();
  const bool isLastPossible = id == MaxInt;
  NextTileId.SetValue(isLastPossible ? 0 : id + 1);
  return id;
}

int PathGraphData::AddStartTile(const TileDescription& tile) {
  if (Tiles.Count() > 0) throw Framework::InvalidOperationError("Path already has tiles");
  const int id = NewTileId();
  Tiles.Add(id).Init(tile, /*chunkStartTile=*/id, /*endOfFork=*/nullptr, /*endVariantIndex=*/-1);
  RootTileIdData.SetValue(id);
  CurrentTileIdData.SetValue(id);
  return id;
}

// Tiles are grouped in chunks, and each knows the first tile of its chunk.
int PathGraphData::AddTile(int parent, const TileDescription& tile, const ForkTileDescription* forkTile,
                           int forkVariantIndex) {
  TileNodeData& parentNode = Tiles[parent];
  const int id = NewTileId();
  TileNodeData& node = Tiles.Add(id);
  parentNode.AddChild(id);

  // The new tile belongs to the same chunk as the tile before it. If that chunk has its full length already, the new
  // tile begins another one.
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

// If the player is on a fork, remembers which branch they take to `tileId`.
void PathGraphData::TrySetSelectedChild(int currentTileId, int tileId) {
  const TileNodeData* const current = Tiles.TryGetValue(currentTileId);
  const bool isAtFork = current && current->Children.Count() > 1;
  if (!isAtFork) return;

  // If the player goes several steps at once, there may be further forks before `tileId`. `way` leads back from there,
  // so the loop comes to the player's own fork last, and SelectedChild keeps the branch of that one.
  const std::vector<int> way = GetReversedPathBetweenRecursively(currentTileId, tileId);
  for (std::size_t i = 1; i < way.size(); ++i) {
    const bool isFork = Tiles[way[i]].Children.Count() > 1;
    if (isFork) SelectedChild.SetValue(way[i - 1]);  // the tile after the fork
  }
}

void PathGraphData::TrackProgress() {
  const bool isOnBoss = ChunkTypeOf(CurrentTileId()) == ChunkType::Boss;
  TilesPassedProgressData.SetValue(isOnBoss ? 0 : TilesPassedProgressData.Value() + 1);
}

// Removes tiles behind the player, so that at least `savePathBehind` remain. The first of these must begin a chunk, a
// group of mostly six tiles, that contains a special tile, such as a fork. The client builds the board from there when
// the game is started again.
void PathGraphData::StripPassedTiles(int savePathBehind) {
  const std::vector<int> behind = GetPathBehindReversed();  // from the player's tile back to the first one
  if (std::ssize(behind) <= savePathBehind) return;

  const auto isSpecial = [&](int id) { return ChunkTypeOf(id) != ChunkType::Default; };
  const auto startsChunk = [&](int id) { return Tiles[id].ChunkStartTileId.Value() == id; };
  // The path should begin with the chunk of the last special tile to which the player has got. While that is too near,
  // nothing is removed: they only have to go on a little.
  const auto special = std::ranges::find_if(behind, isSpecial);
  const auto newFirst = std::find_if(special, behind.end(), startsChunk);

  const std::ptrdiff_t remaining = newFirst - behind.begin() + 1;
  const bool hasTilesBefore = remaining < std::ssize(behind);  // false also if there is no such chunk
  if (remaining >= savePathBehind && hasTilesBefore) {
    const int lastToRemove = newFirst[1];  // the tile before newFirst, for the list goes backwards
    RemoveTileAndParents(lastToRemove);
  }
}

void PathGraphData::RemoveTileAndParents(int tileId) {
  const TileNodeData* node = Tiles.TryGetValue(tileId);
  if (!node) throw Framework::ArgumentError(fmt::format("Node with the specified key '{}' does not exist.", tileId));
  const int firstChild = node->Children[0].Value();
  const bool isFork = node->Children.Count() > 1;

  // First, this removes all tiles that don't come after `tileId`. RemoveTileAndChildren stops at `tileId`, because it
  // would otherwise remove the tiles after it, too.
  if (tileId != RootTileId()) RemoveTileAndChildren(RootTileId(), tileId);
  Tiles.Remove(tileId);
  Tiles.CloseFreeSlots();  // because a state that was saved and loaded has none, and must remain the same as this one

  // The path now begins with the next tile. At present, `tileId` is never a fork, because it is the last tile of a
  // chunk, and a fork is the first. If it were one, the path would go on with the branch that the player has taken.
  const bool hasChosen = SelectedChild.Value() != NoSelectedChild;
  RootTileIdData.SetValue(isFork && hasChosen ? SelectedChild.Value() : firstChild);
}

// Removes the tile and all that come after it, except `saveTile` and those that come after that one.
void PathGraphData::RemoveTileAndChildren(int tileId, int saveTile) {
  KeepRemoved keep;  // `node` is still used after it has been removed
  const TileNodeData& node = Tiles[tileId];
  Tiles.Remove(tileId);
  // If this is the tile to which the player went at the last fork, it is forgotten.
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

// If there is a way, appends its tiles from the last to the first, and returns true.
bool PathGraphData::AppendReversedPath(int fromId, int toId, std::vector<int>& path) const {
  if (fromId == toId) {
    path.push_back(fromId);
    return true;
  }
  for (const IntData& child : Tiles[fromId].Children) {
    const bool isOnWay = AppendReversedPath(child.Value(), toId, path);
    if (!isOnWay) continue;
    path.push_back(fromId);
    return true;
  }
  return false;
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

// `distance` is the number of steps up to `fromId`.
int PathGraphData::GetDistanceRecursively(int fromId, int toId, int distance) const {
  if (fromId == toId) return distance;
  if (distance > MaxDistance) throw Framework::Error("Distance greater than 500");
  for (const IntData& child : Tiles[fromId].Children) {
    const int found = GetDistanceRecursively(child.Value(), toId, distance + 1);
    if (found != -1) return found;
  }
  return -1;
}

// Leafs are the tiles at which the path ends so far. `distance` is the number of steps from the player to this tile.
void PathGraphData::AppendLeafs(int tileId, int distance, std::vector<TileWithDistance>& leafs) const {
  const TileNodeData* const node = Tiles.TryGetValue(tileId);
  if (!node) return;
  const bool isEnd = node->Children.Count() == 0;
  if (isEnd) leafs.push_back({.TileId = tileId, .Distance = distance});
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
  tiles.reserve(2 * static_cast<std::size_t>(std::min(maxDistance, Tiles.Count())));  // enough for two branches

  const auto appendNextTiles = [&](int tileId, int distance) {
    for (const IntData& child : Tiles[tileId].Children) {
      const TileDescription* const kind = Tiles[child.Value()].Tile.Value();
      tiles.push_back({.Tile = kind, .Distance = distance, .TileId = child.Value()});
    }
  };
  appendNextTiles(CurrentTileId(), 1);
  // The loop goes through the list while the list grows, because each tile appends those that come after it.
  for (std::size_t i = 0; i < tiles.size() && tiles[i].Distance < maxDistance; ++i) {
    appendNextTiles(tiles[i].TileId, tiles[i].Distance + 1);
  }
  return tiles;
}

void PathGraphData::FillTilesBetweenRecursively(int fromId, std::optional<int> toId, std::vector<int>& tileIds) const {
  tileIds.push_back(fromId);
  if (toId == fromId) return;
  for (const IntData& child : Tiles[fromId].Children) FillTilesBetweenRecursively(child.Value(), toId, tileIds);
}

// A chunk is a group of mostly six tiles.
int PathGraphData::GetChunkTilesLeft(int tileId) const {
  const int chunkStart = Tiles[tileId].ChunkStartTileId.Value();
  const int length = ChunkLengthFrom(chunkStart);
  const int tilesSoFar = GetDistanceRecursively(chunkStart, tileId) + 1;
  return length - tilesSoFar;
}

// A chunk is a group of mostly six tiles.
void PathGraphData::AppendChunkTiles(int tileId, int chunkStartId, std::vector<int>& tileIds) const {
  const TileNodeData& node = Tiles[tileId];
  const bool isInChunk = node.ChunkStartTileId.Value() == chunkStartId;
  if (!isInChunk) return;
  tileIds.push_back(tileId);
  for (const IntData& child : node.Children) AppendChunkTiles(child.Value(), chunkStartId, tileIds);
}

std::vector<int> PathGraphData::GetChunkTiles(int tileId) const {
  const int chunkStart = Tiles[tileId].ChunkStartTileId.Value();
  std::vector<int> tileIds;
  AppendChunkTiles(chunkStart, chunkStart, tileIds);
  return tileIds;
}

// A chunk is a group of mostly six tiles. The first special tile in it decides its type, such as a boss.
ChunkType PathGraphData::GetChunkType(int tileId) const {
  const int chunkStart = Tiles[tileId].ChunkStartTileId.Value();
  // The loop goes through the list while the list grows, because each tile appends those that come after it.
  std::vector<int> tileIds{chunkStart};
  for (std::size_t i = 0; i < tileIds.size(); ++i) {
    const ChunkType type = ChunkTypeOf(tileIds[i]);
    if (type != ChunkType::Default) return type;

    for (const IntData& child : Tiles[tileIds[i]].Children) {
      const bool isInChunk = Tiles[child.Value()].ChunkStartTileId.Value() == chunkStart;
      if (isInChunk) tileIds.push_back(child.Value());
    }
  }
  return ChunkType::Default;
}

}  // namespace Zendrik::Shared
