#pragma once

#include <string>

#include "Orvane.Local.Shared/Rewards/Reward.h"

// The parts of a step on the board. The action "make_step" first awards MakeStepReward, which changes the current tile.
// Then it awards what this tile gives: TileStandReward if the player stops there, and otherwise TilePassReward.
namespace Zendrik::Shared {

// Moves the player to the next tile. At a fork, the counter Direction holds the index of the branch. If there is no
// such branch, this throws an ArgumentRangeError, so require a HasPathDirectionRequirement before.
struct MakeStepReward : Reward {
  struct Result : IAwardResult {
    explicit Result(int tileId) : TileId(tileId) {}
    int TileId;
  };

  std::string Direction;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<MakeStepReward> fields);
};

struct TilePassReward : Framework::Singleton<TilePassReward, Reward> {
  struct Result : NestedAwardResult {
    using NestedAwardResult::NestedAwardResult;
    const IAwardResult& PassAwardResult() const { return *InnerAwardResult; }
  };

  AwardResult Award(IUser& user) const override;
};

// StageStatisticsData counts the stop and the player's bet.
struct TileStandReward : Framework::Singleton<TileStandReward, Reward> {
  struct Result : NestedAwardResult {
    Result(const TileDescription& tile, AwardResult stand) : NestedAwardResult(std::move(stand)), Tile(tile) {}
    const IAwardResult& StandAwardResult() const { return *InnerAwardResult; }
    const TileDescription& Tile;
  };

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
