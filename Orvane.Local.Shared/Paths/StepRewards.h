#pragma once

#include <string>

#include "Orvane.Local.Shared/Rewards/Reward.h"

// Walking. The configuration's step action puts these together: a pass or a stand applies to the tile that is current
// when it is awarded.
namespace Zendrik::Shared {

// Moves on to the child of the current tile that a counter names. Guard it with a HasPathDirectionRequirement: a
// direction without a child throws.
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

// Also counts the stand, at the current bet, in the stage's statistics.
struct TileStandReward : Framework::Singleton<TileStandReward, Reward> {
  struct Result : NestedAwardResult {
    Result(const TileDescription& tile, AwardResult stand) : NestedAwardResult(std::move(stand)), Tile(tile) {}
    const IAwardResult& StandAwardResult() const { return *InnerAwardResult; }
    const TileDescription& Tile;
  };

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
