#pragma once

#include <optional>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Tiles/ChunkType.h"

namespace Zendrik::Shared {

struct ForkTileDescription;
struct Reward;

// PathGraphData::Tiles holds each tile under its id.
struct TileNodeData : CompositeData {
  explicit TileNodeData(const Enum<TileDescription>& tiles);

  ReferenceData<TileDescription> Tile;  // its kind, such as "chest"
  // The ids of the next tiles: two at a fork, and none where the path ends. The counter "path_direction" is an index in
  // this list.
  ListData<IntData> Children{*this, "children", 2, [] { return IntData(MinInt, MaxInt); }};
  IntData ChunkStartTileId{*this, "chunk_start_tile", MinInt, MaxInt};  // the first tile of this tile's chunk
  // Only set on the last tile of a fork's branch: the fork, and the index of the branch among the fork's variants.
  ReferenceData<TileDescription> EndOfFork;
  IntData EndVariantIndex{*this, "endVariantIndex", -1, 2};

  // Throws an InvalidOperationError if the tile is initialized already.
  void Init(const TileDescription& tile, int chunkStartTile, const ForkTileDescription* endOfFork, int endVariantIndex);
  void AddChild(int childId) { Children.Add().SetValue(childId); }
  // Returns null if no branch of a fork ends on this tile.
  const Reward* GetEndForkVariantReward() const;
};

// Distance is the number of steps from the player.
struct TileWithDistance {
  int TileId;
  int Distance;

  bool operator==(const TileWithDistance&) const = default;
};

struct TileAhead {
  const TileDescription* Tile;
  int Distance;
  int TileId;
};

// The tiles of the current path: some behind the player, and those ahead that exist already. They are linked like a
// tree, for the path branches at forks. They are also grouped in chunks: six tiles in a row, or a fork with both its
// branches.
//
// When the player moves on, tiles behind them are removed, so keep the ids of tiles, not references to them. If there
// is no tile with an id, methods throw a KeyNotFoundError unless they say something else.
class PathGraphData : public CompositeData {
 public:
  // The id of the first tile. On the player's first path, the six start tiles have the ids -6 to -1.
  static constexpr int MinTileIndex = -6;
  static constexpr int NoSelectedChild = -7;
  static constexpr int DefaultChunkLength = 6;
  static constexpr int SavePathBehind = 6;  // at least so many tiles remain: the player's, and those behind it

  explicit PathGraphData(const Metadata& metadata);

  DictionaryData<std::int32_t, TileNodeData> Tiles;
  IntData NextTileId{*this, "counter", MinTileIndex, MaxInt, MinTileIndex};
  IntData CurrentTileIdData{*this, "current_tile_id", MinTileIndex, MaxInt};
  IntData RootTileIdData{*this, "root_tile_id", MinTileIndex, MaxInt};
  IntData TilesPassedProgressData{*this, "tiles_pass_progress", -1, MaxInt, -1};  // steps since the last boss
  // The tile to which the player went at the last fork.
  IntData SelectedChild{*this, "selected_child", -8, MaxInt, NoSelectedChild};
  LongData Version{*this, "version", 0, MaxLong};  // rises whenever tiles have been added

  int CurrentTileId() const { return CurrentTileIdData.Value(); }
  int RootTileId() const { return RootTileIdData.Value(); }
  // Returns null if there is no such tile.
  const TileDescription* GetTile(int tileId) const;
  const TileDescription* CurrentTile() const { return GetTile(CurrentTileId()); }

  // These return the id of the new tile.
  int AddStartTile(const TileDescription& tile);
  // If a branch of a fork ends with this tile, the last two arguments are the fork and the index of the branch.
  int AddTile(int parent, const TileDescription& tile, const ForkTileDescription* forkTile = nullptr,
              int forkVariantIndex = -1);
  // Moves the player to a tile, and removes tiles that are far enough behind.
  void SetCurrentTile(int tileId);
  // Removes this tile, and all others except those that come after it.
  void RemoveTileAndParents(int tileId);
  // Ids aren't used again: those of new tiles go on from the last one.
  void Clear();

  // Returns the tiles from `toId` back to `fromId`, including both. Empty if `toId` doesn't come after `fromId`.
  std::vector<int> GetReversedPathBetweenRecursively(int fromId, int toId) const;
  // Begins with the player's tile, and goes back to the first tile that still exists.
  std::vector<int> GetPathBehindReversed() const;
  // Returns -1 if no way leads there. Leave `distance` at 0: it is for the function's calls of itself.
  int GetDistanceRecursively(int fromId, int toId, int distance = 0) const;
  // Returns the last tile of each branch ahead of the player. Those on the left come first.
  std::vector<TileWithDistance> GetLeafsWithDistance() const;
  // Returns all tiles from 1 to maxDistance steps ahead of the player, on every branch. The nearest come first.
  std::vector<TileAhead> GetTilesForwardWithDistance(int maxDistance) const;
  // Appends `fromId` and all tiles that come after it, but none that come after `toId`.
  void FillTilesBetweenRecursively(int fromId, std::optional<int> toId, std::vector<int>& tileIds) const;

  // Returns how many tiles still come after this one in its chunk. At a fork, only one branch counts.
  int GetChunkTilesLeft(int tileId) const;
  // At a fork, one branch comes after the other.
  std::vector<int> GetChunkTiles(int tileId) const;
  ChunkType GetChunkType(int tileId) const;

  bool TryReadBinary(Framework::BinaryReadStream& stream, Framework::Replication::BinaryForm form) override;
  bool TryReadValue(const Framework::IValue& value) override;

 private:
  bool IsTree() const;
  int NewTileId();
  int ChunkLengthFrom(int chunkStartId) const;
  ChunkType ChunkTypeOf(int tileId) const;
  void TrySetSelectedChild(int currentTileId, int tileId);
  void TrackProgress();
  void StripPassedTiles(int savePathBehind);
  void RemoveTileAndChildren(int tileId, int saveTile);
  bool AppendReversedPath(int fromId, int toId, std::vector<int>& path) const;
  void AppendLeafs(int tileId, int distance, std::vector<TileWithDistance>& leafs) const;
  void AppendChunkTiles(int tileId, int chunkStartId, std::vector<int>& tileIds) const;
};

}  // namespace Zendrik::Shared
