#pragma once

#include <functional>

#include "Orvane.Local.Shared/Bosses/BossData.h"
#include "Orvane.Local.Shared/Paths/EnvironmentData.h"
#include "Orvane.Local.Shared/Paths/PathGraphData.h"
#include "Orvane.Local.Shared/Paths/StageStatisticsData.h"
#include "Orvane.Local.Shared/Tiles/TileWeightData.h"

namespace Zendrik::Shared {

// A branch of a fork that doesn't have all its tiles yet.
struct ForkVariantGenerationData : CompositeData {
  explicit ForkVariantGenerationData(const Enum<TileDescription>& tiles);

  IntData LastGeneratedTileId{*this, "last_generated_tile_id", MinInt, MaxInt};
  IntData TilesGenerated{*this, "tiles_generated", 0, MaxInt};
  IntData ForkVariantIndex{*this, "fork_variant_index", 0, 2};  // which of the fork's branches this is
  ReferenceData<TileDescription> ForkTile;
};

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

  // Called by Clear before it removes anything. At present, nothing sets this function.
  std::function<void()> OnBeforeClear;

  // Throws an InvalidOperationError if the player is on no path.
  const PathDescription& Path() const;
  void SetPath(const PathDescription& path);
  // Path() still returns the old path until SetPath is called.
  void Clear();
};

}  // namespace Zendrik::Shared
