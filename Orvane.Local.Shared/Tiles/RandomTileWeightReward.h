#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Returns whether the player stops on the current tile, because no steps are left. Otherwise they only pass it.
bool IsStanding(IUser& user);

// Turns the current tile into another kind of tile, such as a chest, and gives the player the reward of that kind. The
// more weight a kind has left, the more likely it is. If none has any, all get their full weight back first.
struct RandomTileWeightReward : Reward {
  // The tile couldn't turn into any other kind, because none of them has a weight above 0. The player gets nothing.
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
