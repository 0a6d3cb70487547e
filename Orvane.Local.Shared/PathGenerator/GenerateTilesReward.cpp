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

// One award's work.
class TileGenerationContext {
 public:
  explicit TileGenerationContext(IUser& user)
      : _user(user),
        _graph(user.CurrentPath().GraphData),
        _branches(user.CurrentPath().ForkVariantsData),
        _template(user.Metadata().PathTemplates.Get(user.CurrentPath().Path().Template)),
        _generator(user, _template),
        _chunkCompleted(_generator.GetBlackboard().GetCounter(ForkTileRule::ChunkCompletedKey)) {}

  bool CheckGenerateTiles(int preferredDistance) {
    if (_graph.Tiles.Count() == 0) AddStartTiles();

    std::vector<TileWithDistance> leafs = _graph.GetLeafsWithDistance();
    const auto isNear = [&](const TileWithDistance& leaf) { return leaf.Distance < preferredDistance; };
    if (std::ranges::none_of(leafs, isNear)) return false;
    std::erase_if(leafs, [&](const TileWithDistance& leaf) { return IsOnUnchosenBranch(leaf.TileId); });
    for (const TileWithDistance& leaf : leafs) GenerateTilesRecursive(leaf.TileId, false);
    // A fork inside an open branch ends that branch: the state has room for those of one fork.
    while (_branches.Count() > 2) _branches.RemoveAt(0);
    return !leafs.empty();
  }

 private:
  void AddStartTiles() {
    const TileDescription& start = _generator.GetStartTile();
    int id = _graph.AddStartTile(start);
    for (int i = 1; i < PathGraphData::DefaultChunkLength; ++i) id = _graph.AddTile(id, start);
    _graph.SetCurrentTile(id);
  }

  bool IsOnUnchosenBranch(int tileId) const {
    const int chunkStart = _graph.Tiles[tileId].ChunkStartTileId.Value();
    const TileDescription* first = _graph.GetTile(chunkStart);
    if (!first || !first->AsFork()) return false;
    const std::vector<int> way = _graph.GetReversedPathBetweenRecursively(chunkStart, tileId);
    return !way.empty() && std::ranges::find(way, _graph.SelectedChild.Value()) == way.end();
  }

  void GenerateTilesRecursive(int tileId, bool completeChunk) {
    const Nesting nesting(_template);
    while (!completeChunk || _graph.GetChunkTilesLeft(tileId) != 0) {
      tileId = GenerateTile(tileId, CheckFork(tileId));
      const TileDescription& tile = *_graph.GetTile(tileId);
      switch (tile.ChunkType) {
        case ChunkType::Default:
          break;
        case ChunkType::Boss:
          completeChunk = true;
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
    const ForkTileDescription* fork = tile.AsFork();
    if (!fork) {
      throw Framework::InvalidOperationError(
          fmt::format("Tile {} ChunkType={}, but it's not ForkTile", tile.Id(), Framework::EnumName(tile.ChunkType)));
    }
    // A state with more could not be saved.
    if (std::ssize(fork->Variants) > CurrentPathData::MaxForkVariantsCount) {
      throw Framework::NotSupportedError(fmt::format("Fork '{}' has more than two variants", fork->Id()));
    }
    for (int i = 0; i < std::ssize(fork->Variants); ++i)
      GenerateTilesRecursive(CreateForkVariant(*fork, i, tileId), true);
  }

  // Gives the branch's first tile.
  int CreateForkVariant(const ForkTileDescription& fork, int index, int forkTileId) {
    Blackboard& blackboard = GeneratorOf(fork.GetVariant(index)).GetBlackboard();
    if (&blackboard != &_generator.GetBlackboard()) {
      blackboard.Clear();
      blackboard.CopyState(_generator.GetBlackboard());
    }
    ForkVariantGenerationData& branch = _branches.Add();
    branch.ForkVariantIndex.SetValue(index);
    branch.LastGeneratedTileId.SetValue(forkTileId);
    branch.ForkTile.SetValue(&fork);
    return GenerateTile(forkTileId, &branch);
  }

  // The branch that goes on below the tile, or null. When one has reached its length, all are done with.
  ForkVariantGenerationData* CheckFork(int tileId) {
    for (ForkVariantGenerationData& branch : _branches) {
      if (branch.LastGeneratedTileId.Value() != tileId) continue;
      if (branch.TilesGenerated.Value() < VariantOf(branch).PathLength->GetLong(_user)) return &branch;
      _branches.Clear();
      break;
    }
    return nullptr;
  }

  int GenerateTile(int parentId, ForkVariantGenerationData* branch) {
    CountTile();
    _chunkCompleted.SetAmount(_graph.GetChunkTilesLeft(parentId) == 0);
    if (!branch) return _graph.AddTile(parentId, _generator.GetTile());

    KeepRemoved keep;  // the rules' rewards may do anything
    const ForkTileDescription::ForkVariant& variant = VariantOf(*branch);
    const int index = branch->ForkVariantIndex.Value();
    branch->TilesGenerated.SetValue(branch->TilesGenerated.Value() + 1);
    const TileDescription& tile = GeneratorOf(variant).GetTile();
    // The path's own rules count the steps through a fork once, not for each branch.
    if (index == 1) _generator.ApplySkip();

    const bool isLast = branch->TilesGenerated.Value() == variant.PathLength->GetLong(_user);
    const int id = isLast ? _graph.AddTile(parentId, tile, &ForkOf(*branch), index) : _graph.AddTile(parentId, tile);
    branch->LastGeneratedTileId.SetValue(id);
    return id;
  }

  void CountTile() {
    if (_tilesGenerated == 0 && !dynamic_cast<BoolCounterData*>(&_chunkCompleted)) {
      throw Framework::InvalidOperationError(
          fmt::format("Counter '{}' must be a bool counter", _chunkCompleted.Description.Id()));
    }
    if (++_tilesGenerated > GenerateTilesReward::MaxTilesAtOnce) {
      throw Framework::InvalidOperationError(fmt::format("Path template '{}' lays no boss and no fork in {} tiles",
                                                         _template.Id(), GenerateTilesReward::MaxTilesAtOnce));
    }
  }

  static const ForkTileDescription& ForkOf(const ForkVariantGenerationData& branch) {
    const TileDescription* tile = branch.ForkTile.Value();
    if (!tile || !tile->AsFork()) throw Framework::InvalidCastError();
    return *tile->AsFork();
  }
  static const ForkTileDescription::ForkVariant& VariantOf(const ForkVariantGenerationData& branch) {
    return ForkOf(branch).GetVariant(branch.ForkVariantIndex.Value());
  }
  TileGenerator GeneratorOf(const ForkTileDescription::ForkVariant& variant) const {
    return {_user, _user.Metadata().PathTemplates.Get(variant.Template)};
  }

  IUser& _user;
  PathGraphData& _graph;
  ListData<ForkVariantGenerationData>& _branches;
  const PathTemplateDescription& _template;
  TileGenerator _generator;
  ICounterData& _chunkCompleted;
  int _tilesGenerated = 0;
};

}  // namespace

AwardResult GenerateTilesReward::Award(IUser& user) const {
  const bool generated = TileGenerationContext(user).CheckGenerateTiles(PreferredDistance);
  LongData& version = user.CurrentPath().GraphData.Version;
  if (generated) version.SetValue(version.Value() + 1);
  return std::make_unique<Result>(generated);
}

}  // namespace Zendrik::Shared
