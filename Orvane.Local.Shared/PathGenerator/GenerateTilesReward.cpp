#include "Orvane.Local.Shared/PathGenerator/GenerateTilesReward.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/EnumName.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/PathGenerator/Blackboard.h"
#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"
#include "Orvane.Local.Shared/PathGenerator/Rules.h"
#include "Orvane.Local.Shared/PathGenerator/TileGenerator.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {
namespace {

// The path consists of chunks: groups of mostly six tiles, which the client shows as one piece of the board.
class TileGenerationContext {
 public:
  explicit TileGenerationContext(IUser& user)
      : _user(user),
        _graph(user.CurrentPath().GraphData),
        _branchesInProgress(user.CurrentPath().ForkVariantsData),
        _template(user.Metadata().PathTemplates.Get(user.CurrentPath().Path().Template)),
        _generator(user, _template),
        _chunkCompleted(_generator.GetBlackboard().GetCounter(ForkTileRule::ChunkCompletedKey)) {}

  // Adds tiles if the path ends fewer than `preferredDistance` steps ahead of the player. Returns whether it has.
  bool CheckGenerateTiles(int preferredDistance) {
    if (_graph.Tiles.Count() == 0) AddStartTiles();

    std::vector<TileWithDistance> ends = _graph.GetLeafsWithDistance();  // several if the path forks
    const auto isNear = [&](const TileWithDistance& end) { return end.Distance < preferredDistance; };
    if (std::ranges::none_of(ends, isNear)) return false;

    // Behind a fork, the path only goes on once the player has chosen one of its branches.
    std::erase_if(ends, [&](const TileWithDistance& end) { return IsOnUnchosenBranch(end.TileId); });
    for (const TileWithDistance& end : ends) GenerateTilesRecursive(end.TileId, /*completeChunk=*/false);

    // At a fork, each branch only gets its first tiles. _branchesInProgress has the branches that need more, but the
    // player's state only has room for those of one fork. Those of an older fork are forgotten, and the path's own
    // rules choose the rest of their tiles.
    while (_branchesInProgress.Count() > CurrentPathData::MaxForkVariantsCount) _branchesInProgress.RemoveAt(0);
    return !ends.empty();
  }

 private:
  void AddStartTiles() {
    const TileDescription& start = _generator.GetStartTile();
    int id = _graph.AddStartTile(start);
    for (int i = 1; i < PathGraphData::DefaultChunkLength; ++i) id = _graph.AddTile(id, start);
    _graph.SetCurrentTile(id);
  }

  // `tileId` is a tile at which the path ends. The player may have taken the other branch of the fork, or not have got
  // to the fork yet.
  bool IsOnUnchosenBranch(int tileId) const {
    // A fork is always the first tile of its chunk.
    const int chunkStart = _graph.Tiles[tileId].ChunkStartTileId.Value();
    const TileDescription* const first = _graph.GetTile(chunkStart);
    const bool isInForkChunk = first && first->AsFork();
    if (!isInForkChunk) return false;  // only the chosen branch goes on behind this chunk

    // SelectedChild is the first tile of the branch that the player took at the last fork.
    const std::vector<int> way = _graph.GetReversedPathBetweenRecursively(chunkStart, tileId);
    return std::ranges::find(way, _graph.SelectedChild.Value()) == way.end();
  }

  // Adds tiles up to the end of the next chunk with a boss, or up to the next fork, with both its branches. If
  // `completeChunk` is true, only completes the current chunk, a group of mostly six tiles.
  void GenerateTilesRecursive(int tileId, bool completeChunk) {
    const Nesting nesting(_template);  // throws an error if the rules add fork after fork without an end
    while (!completeChunk || _graph.GetChunkTilesLeft(tileId) != 0) {
      // Each branch of a fork has a certain length, after which the path goes on by its own rules. So this is null
      // behind a branch, and everywhere else on the path.
      ForkVariantGenerationData* const unfinishedBranch = CheckFork(tileId);
      tileId = GenerateTile(tileId, unfinishedBranch);
      const TileDescription& tile = *_graph.GetTile(tileId);
      switch (tile.ChunkType) {
        case ChunkType::Default:
          break;  // an ordinary tile
        case ChunkType::Boss:
          completeChunk = true;  // the path ends with the boss's chunk
          break;
        case ChunkType::Crossroad:
          return GenerateBranches(tile, tileId);
        default:
          throw Framework::NotSupportedError(
              fmt::format("Chunk type '{}' not supported", Framework::EnumName(tile.ChunkType)));
      }
    }
  }

  void GenerateBranches(const TileDescription& tile, int tileId) {
    const ForkTileDescription* const fork = tile.AsFork();
    if (!fork) {
      throw Framework::InvalidOperationError(
          fmt::format("Tile {} ChunkType={}, but it's not ForkTile", tile.Id(), Framework::EnumName(tile.ChunkType)));
    }
    // The player's state couldn't be saved with more branches.
    if (std::ssize(fork->Variants) > CurrentPathData::MaxForkVariantsCount) {
      throw Framework::NotSupportedError(fmt::format("Fork '{}' has more than two variants", fork->Id()));
    }

    // The path consists of chunks, groups of mostly six tiles. Each branch only gets the rest of the fork's chunk now,
    // and goes on once the player has chosen it.
    for (int i = 0; i < std::ssize(fork->Variants); ++i) {
      const int firstTileId = CreateForkVariant(*fork, i, tileId);
      GenerateTilesRecursive(firstTileId, /*completeChunk=*/true);
    }
  }

  // Returns the first tile of the new branch.
  int CreateForkVariant(const ForkTileDescription& fork, int index, int forkTileId) {
    // The rules remember things on a blackboard. A branch may have its own, which begins with the values of the path's.
    Blackboard& pathBlackboard = _generator.GetBlackboard();
    Blackboard& blackboard = GeneratorOf(fork.GetVariant(index)).GetBlackboard();
    if (&blackboard != &pathBlackboard) {
      blackboard.Clear();
      blackboard.CopyState(pathBlackboard);
    }

    ForkVariantGenerationData& branch = _branchesInProgress.Add();
    branch.ForkVariantIndex.SetValue(index);
    branch.LastGeneratedTileId.SetValue(forkTileId);
    branch.ForkTile.SetValue(&fork);
    return GenerateTile(forkTileId, &branch);
  }

  // Called before a tile is added behind this one. If this is the last tile so far on an unfinished branch of a fork,
  // returns that branch. Otherwise returns null.
  ForkVariantGenerationData* CheckFork(int tileId) {
    for (ForkVariantGenerationData& branch : _branchesInProgress) {
      if (branch.LastGeneratedTileId.Value() != tileId) continue;
      const bool isComplete = branch.TilesGenerated.Value() >= VariantOf(branch).PathLength->GetLong(_user);
      if (!isComplete) return &branch;

      // The new tile comes behind the end of the branch. This only happens if the player has chosen it, so the fork's
      // other branch isn't needed any more.
      _branchesInProgress.Clear();
      return nullptr;
    }
    return nullptr;
  }

  // If the tile belongs to a branch of a fork, the rules of that branch choose it. Otherwise `branch` is null.
  int GenerateTile(int parentId, ForkVariantGenerationData* branch) {
    CheckConfiguration();
    // The rules need to know whether the new tile is the first of its chunk, because only such a tile can be a fork.
    _chunkCompleted.SetAmount(_graph.GetChunkTilesLeft(parentId) == 0);
    if (!branch) return _graph.AddTile(parentId, _generator.GetTile());

    // A rule can have rewards, for example to count its tiles. If one of them takes the player to another path,
    // `branch` is removed from their state. KeepRemoved keeps it in memory until the end.
    KeepRemoved keep;
    const ForkTileDescription::ForkVariant& variant = VariantOf(*branch);
    const int index = branch->ForkVariantIndex.Value();
    branch->TilesGenerated.SetValue(branch->TilesGenerated.Value() + 1);
    const TileDescription& tile = GeneratorOf(variant).GetTile();

    // ApplySkip lets the path's own rules count the tile too, for example since the last boss, although they haven't
    // chosen it. The player only walks along one of the two branches, so only the second is counted.
    if (index == 1) _generator.ApplySkip();

    // The last tile remembers which branch ends there, because the player then gets a reward.
    const bool isLast = branch->TilesGenerated.Value() == variant.PathLength->GetLong(_user);
    const int id = isLast ? _graph.AddTile(parentId, tile, &ForkOf(*branch), index) : _graph.AddTile(parentId, tile);
    branch->LastGeneratedTileId.SetValue(id);
    return id;
  }

  // Called for each new tile. After MaxTilesAtOnce tiles, the path's rules must be wrong, and would never stop.
  void CheckConfiguration() {
    // By this counter, the rules learn whether the next tile may be a fork. They can only read it as a bool.
    const bool isFirst = _tilesGenerated == 0;
    if (isFirst && !dynamic_cast<BoolCounterData*>(&_chunkCompleted)) {
      throw Framework::InvalidOperationError(
          fmt::format("Counter '{}' must be a bool counter", _chunkCompleted.Description.Id()));
    }
    ++_tilesGenerated;
    if (_tilesGenerated > GenerateTilesReward::MaxTilesAtOnce) {
      throw Framework::InvalidOperationError(fmt::format("Path template '{}' lays no boss and no fork in {} tiles",
                                                         _template.Id(), GenerateTilesReward::MaxTilesAtOnce));
    }
  }

  static const ForkTileDescription& ForkOf(const ForkVariantGenerationData& branch) {
    const TileDescription* const tile = branch.ForkTile.Value();
    const ForkTileDescription* const fork = tile ? tile->AsFork() : nullptr;
    if (!fork) throw Framework::InvalidCastError();
    return *fork;
  }
  static const ForkTileDescription::ForkVariant& VariantOf(const ForkVariantGenerationData& branch) {
    return ForkOf(branch).GetVariant(branch.ForkVariantIndex.Value());
  }
  TileGenerator GeneratorOf(const ForkTileDescription::ForkVariant& variant) const {
    return {_user, _user.Metadata().PathTemplates.Get(variant.Template)};
  }

  IUser& _user;
  PathGraphData& _graph;
  ListData<ForkVariantGenerationData>& _branchesInProgress;  // those that don't have all their tiles yet
  const PathTemplateDescription& _template;
  TileGenerator _generator;       // chooses the tiles of the path, but not those of branches
  ICounterData& _chunkCompleted;  // 1 if the next tile is the first of a chunk
  int _tilesGenerated = 0;
};

}  // namespace

AwardResult GenerateTilesReward::Award(IUser& user) const {
  const bool hasNewTiles = TileGenerationContext(user).CheckGenerateTiles(PreferredDistance);
  if (hasNewTiles) {
    LongData& version = user.CurrentPath().GraphData.Version;  // the client then shows the new tiles
    version.SetValue(version.Value() + 1);
  }
  return std::make_unique<Result>(hasNewTiles);
}

}  // namespace Zendrik::Shared
