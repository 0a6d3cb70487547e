/*
 * Holds a player's state on the current path and implements the IUser shortcuts to it. PathData
 * refers to the path's description, which also selects the player's entry in Paths(); the graph,
 * fork variants, statistics and bosses hold the progress. Starting afresh on another path takes
 * both Clear, for the progress, and SetPath, for the reference.
 */
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Bosses/BossDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

ForkVariantGenerationData::ForkVariantGenerationData(const Enum<TileDescription>& tiles)
    : ForkTile(*this, "fork_tile", tiles) {}

CurrentPathData::CurrentPathData(IUser& user)
    : PathData(*this, "path_id", user.Metadata().Paths.Enum()),
      GraphData(*this, "graph", user.Metadata()),
      ForkVariantsData(*this, "fork_variants_data", MaxForkVariantsCount,
                       [&tiles = user.Metadata().Tiles.Enum()] { return ForkVariantGenerationData(tiles); }),
      Bosses(*this, "bosses", user.Metadata().Bosses.Enum(),
             [&user](const BossDescription& boss) { return BossData(user, boss); }) {}

const PathDescription& CurrentPathData::Path() const {
  if (const PathDescription* path = PathData.Value()) return *path;
  throw Framework::InvalidOperationError("The player is on no path");
}

// Changes the reference only: the graph, fork variants and bosses keep their contents until Clear.
void CurrentPathData::SetPath(const PathDescription& path) {
  PathData.SetValue(&path);
}

// Bosses are cleared one by one, without emptying their map. DiceRollRandom and EnvironmentData
// aren't reset here.
void CurrentPathData::Clear() {
  if (OnBeforeClear) OnBeforeClear();  // at present, nothing sets this
  GraphData.Clear();
  ForkVariantsData.Clear();
  StageStatisticsData.Reset();
  for (const auto& [description, boss] : Bosses) boss.Clear();
}

// Throws through Path() if no path is set.
PathData& IUser::GetCurrentPath() const {
  return Paths()[CurrentPath().Path()];
}

const TileDescription& IUser::GetCurrentTile() const {
  if (const TileDescription* tile = CurrentPath().GraphData.CurrentTile()) return *tile;
  throw Framework::InvalidOperationError("The player stands on no tile");
}

// Unlike GetCurrentTile, this returns the graph's id without checking that there is a tile.
int IUser::GetCurrentTileId() const {
  return CurrentPath().GraphData.CurrentTileId();
}

BossData& IUser::GetBoss(std::string_view id) const {
  return CurrentPath().Bosses[Metadata().Bosses.Get(id)];
}

}  // namespace Zendrik::Shared
