#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Keeps the path ahead of the player. When an open end is near, each open end that the player can still come to grows
// up to the end of the next chunk with a boss or a fork. An empty board first gets its six start tiles.
struct GenerateTilesReward : Framework::Singleton<GenerateTilesReward, Reward> {
  static constexpr int PreferredDistance = 12;
  // Rules that lay more tiles at once never lay a boss or a fork: the award throws an InvalidOperationError.
  static constexpr int MaxTilesAtOnce = 2000;

  struct Result : IAwardResult {
    explicit Result(bool tilesGenerated) : TilesGenerated(tilesGenerated) {}
    bool TilesGenerated;
  };

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
