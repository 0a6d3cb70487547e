#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// The upkeep of the weights that steer the dice and the choice of sub-tiles. A kind of tile without an entry in the
// player's state is left alone.
namespace Zendrik::Shared {

// Of the kind that the player stands on.
struct DecreaseTileWeightReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::int16_t Value = 1;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<DecreaseTileWeightReward> fields);
};

// Of what the current tile has just turned into.
struct DecreaseSubTileWeightReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::int16_t Value = 1;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<DecreaseSubTileWeightReward> fields);
};

// Of all kinds, but not of their sub-tiles.
struct ResetTileWeightReward : Framework::Singleton<ResetTileWeightReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// Of the current tile's sub-tiles, when standing on it or passing it, whichever the player does, draws one.
struct ResetSubTileWeightReward : Framework::Singleton<ResetSubTileWeightReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// Makes the dice go for one kind of tile and, unless that is "none", one of its sub-tiles.
struct SetTileWeightOneAndOtherZeroReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string TileId;
  std::string SubTileId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetTileWeightOneAndOtherZeroReward> fields);
};

// Of all kinds and their sub-tiles.
struct ReturnTileWeightsReward : Framework::Singleton<ReturnTileWeightsReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// No kind of the pool has weight left.
struct IsZeroTileWeightsRequirement : Framework::Singleton<IsZeroTileWeightsRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

// No sub-tile of the current tile has weight left.
struct IsZeroSubTileWeightsRequirement : Framework::Singleton<IsZeroSubTileWeightsRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

}  // namespace Zendrik::Shared
