#pragma once

#include <optional>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Tiles/ChunkType.h"

namespace Zendrik::Shared {

struct ForkTileDescription;
struct Reward;

// One tile of the path. Its id is its key in the graph.
struct TileNodeData : CompositeData {
  explicit TileNodeData(const Enum<TileDescription>& tiles);

  ReferenceData<TileDescription> Tile;
  // The ids of the next tiles; a child's place is the direction that leads to it.
  ListData<IntData> Children{*this, "children", 2, [] { return IntData(MinInt, MaxInt); }};
  IntData ChunkStartTileId{*this, "chunk_start_tile", MinInt, MaxInt};
  // On the last tile of a fork's variant: which fork, and which of its variants.
  ReferenceData<TileDescription> EndOfFork;
  IntData EndVariantIndex{*this, "endVariantIndex", -1, 2};

  void Init(const TileDescription& tile, int chunkStartTile, const ForkTileDescription* endOfFork, int endVariantIndex);
  void AddChild(int childId) { Children.Add().SetValue(childId); }
  // Null where no variant ends.
  const Reward* GetEndForkVariantReward() const;
};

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

// The tiles of the current path as a tree: a few behind the player, and those laid ahead. They are grouped in chunks
// of six steps, or of a fork's own length. Nodes go as the player moves on, so hold their ids.
//
// An id without a node throws a KeyNotFoundError, except where something else is said. Tiles that are no such tree
// can't be read.
class PathGraphData : public CompositeData {
 public:
  static constexpr int MinTileIndex = -6;
  static constexpr int NoSelectedChild = -7;
  static constexpr int DefaultChunkLength = 6;
  static constexpr int SavePathBehind = 6;  // tiles that are kept at least, with the current one

  explicit PathGraphData(const Metadata& metadata);

  DictionaryData<std::int32_t, TileNodeData> Tiles;
  IntData NextTileId{*this, "counter", MinTileIndex, MaxInt, MinTileIndex};
  IntData CurrentTileIdData{*this, "current_tile_id", MinTileIndex, MaxInt};
  IntData RootTileIdData{*this, "root_tile_id", MinTileIndex, MaxInt};
  IntData TilesPassedProgressData{*this, "tiles_pass_progress", -1, MaxInt, -1};  // steps since the last boss
  IntData SelectedChild{*this, "selected_child", -8, MaxInt, NoSelectedChild};    // taken at the last fork
  LongData Version{*this, "version", 0, MaxLong};                                 // rises when tiles were laid

  int CurrentTileId() const { return CurrentTileIdData.Value(); }
  int RootTileId() const { return RootTileIdData.Value(); }
  // Null without such a node.
  const TileDescription* GetTile(int tileId) const;
  const TileDescription* CurrentTile() const { return GetTile(CurrentTileId()); }

  // Both give the new tile's id. The fork and the index are those of the variant that ends on it.
  int AddStartTile(const TileDescription& tile);
  int AddTile(int parent, const TileDescription& tile, const ForkTileDescription* forkTile = nullptr,
              int forkVariantIndex = -1);
  // Moves the player, and drops what is far enough behind.
  void SetCurrentTile(int tileId);
  // Keeps only what lies below the tile.
  void RemoveTileAndParents(int tileId);
  // The ids go on where they were.
  void Clear();

  // From the lower tile back to the upper one; empty when it doesn't lie below.
  std::vector<int> GetReversedPathBetweenRecursively(int fromId, int toId) const;
  std::vector<int> GetPathBehindReversed() const;
  // The steps between them added to the distance, or -1.
  int GetDistanceRecursively(int fromId, int toId, int distance = 0) const;
  // The open ends ahead of the player, left before right.
  std::vector<TileWithDistance> GetLeafsWithDistance() const;
  // Everything from one to so many steps ahead, on every branch, nearest first.
  std::vector<TileAhead> GetTilesForwardWithDistance(int maxDistance) const;
  // Appends the subtree, parents first, without what lies below toId.
  void FillTilesBetweenRecursively(int fromId, std::optional<int> toId, std::vector<int>& tileIds) const;

  // Of the chunk that holds the tile. Its tiles come branch after branch.
  int GetChunkTilesLeft(int tileId) const;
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
