#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Adds tiles to the path when the player gets near its end: up to the end of the next chunk that has a boss or a fork.
// After a fork, the path only goes on once the player has chosen a branch. An empty path first gets six start tiles.
struct GenerateTilesReward : Framework::Singleton<GenerateTilesReward, Reward> {
  // Tiles are added when an end of the path is fewer steps away than this.
  static constexpr int PreferredDistance = 12;
  // If the rules add neither a fork nor a boss in so many tiles, Award throws an InvalidOperationError.
  static constexpr int MaxTilesAtOnce = 2000;

  struct Result : IAwardResult {
    explicit Result(bool tilesGenerated) : TilesGenerated(tilesGenerated) {}
    bool TilesGenerated;
  };

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
