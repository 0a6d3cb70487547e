#pragma once

#include <functional>

#include "Orvane.Local.Shared/Bosses/BossData.h"
#include "Orvane.Local.Shared/Paths/EnvironmentData.h"
#include "Orvane.Local.Shared/Paths/PathGraphData.h"
#include "Orvane.Local.Shared/Paths/StageStatisticsData.h"
#include "Orvane.Local.Shared/Tiles/TileWeightData.h"

namespace Zendrik::Shared {

// A branch of a fork whose tiles are still being laid.
struct ForkVariantGenerationData : CompositeData {
  explicit ForkVariantGenerationData(const Enum<TileDescription>& tiles);

  IntData LastGeneratedTileId{*this, "last_generated_tile_id", MinInt, MaxInt};
  IntData TilesGenerated{*this, "tiles_generated", 0, MaxInt};
  IntData ForkVariantIndex{*this, "fork_variant_index", 0, 2};
  ReferenceData<TileDescription> ForkTile;
};

// The player's walk over the board.
struct CurrentPathData : CompositeData {
  static constexpr int MaxForkVariantsCount = 2;

  explicit CurrentPathData(IUser& user);

  ReferenceData<PathDescription> PathData;
  Child<PathGraphData> GraphData;
  ListData<ForkVariantGenerationData> ForkVariantsData;
  Child<Shared::StageStatisticsData> StageStatisticsData{*this, "stage_stats_data"};
  Child<DiceRollRandomSharedData> DiceRollRandom{*this, "dice_roll_random"};
  Child<Shared::EnvironmentData> EnvironmentData{*this, "environment_data"};
  ReferenceMapData<BossDescription, BossData> Bosses;

  // For the program that hosts the rules.
  std::function<void()> OnBeforeClear;

  // Throws an InvalidOperationError for a player who is on none.
  const PathDescription& Path() const;
  void SetPath(const PathDescription& path);
  // For a new path. The path itself, the weights and the environment stay.
  void Clear();
};

}  // namespace Zendrik::Shared
