#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Whether the player has no steps left, and so stands on the current tile rather than passes it.
bool IsStanding(IUser& user);

// Turns the current tile into one of several kinds, by the weight that each has left, and awards that kind's stand or
// pass reward. When none has any left, all get theirs back.
struct RandomTileWeightReward : Reward {
  // The player has no weights for the current tile.
  struct FailedResult : SharedResult<FailedResult, IAwardResult> {};
  struct SuccessResult : NestedAwardResult {
    SuccessResult(const TileDescription& tile, AwardResult inner) : NestedAwardResult(std::move(inner)), Tile(tile) {}
    const TileDescription& Tile;
  };
  struct StandResult : SuccessResult {
    using SuccessResult::SuccessResult;
  };
  struct PassResult : SuccessResult {
    using SuccessResult::SuccessResult;
  };

  std::string Random;
  std::vector<std::string> Tiles;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<RandomTileWeightReward> fields);
};

}  // namespace Zendrik::Shared
