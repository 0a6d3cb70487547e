#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// The more weight a kind of tile has left, the more likely the dice lead there. Some tiles also turn into another kind,
// a sub-tile, which is chosen in the same way.
namespace Zendrik::Shared {

// Uses up some weight of the kind of tile that the player is on.
struct DecreaseTileWeightReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::int16_t Value = 1;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<DecreaseTileWeightReward> fields);
};

// If the current tile has just turned into another kind, this uses up some weight of that kind.
struct DecreaseSubTileWeightReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::int16_t Value = 1;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<DecreaseSubTileWeightReward> fields);
};

// The weights of sub-tiles, the kinds that some tiles turn into, stay as they are.
struct ResetTileWeightReward : Framework::Singleton<ResetTileWeightReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// If the current tile turns into another kind in this step, all kinds that it can turn into get their full weight back.
struct ResetSubTileWeightReward : Framework::Singleton<ResetSubTileWeightReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// From now on, the dice lead to tiles of the kind TileId if they can. If these turn into another kind, it is always
// SubTileId, unless that is "none". ReturnTileWeightsReward undoes this.
struct SetTileWeightOneAndOtherZeroReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string TileId;
  std::string SubTileId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetTileWeightOneAndOtherZeroReward> fields);
};

// Undoes SetTileWeightOneAndOtherZeroReward: all kinds get their full weight back, also the sub-tiles.
struct ReturnTileWeightsReward : Framework::Singleton<ReturnTileWeightsReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// Kinds without the flag UseInPoolWeight are ignored.
struct IsZeroTileWeightsRequirement : Framework::Singleton<IsZeroTileWeightsRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

// Met if none of the kinds that the current tile can turn into has any weight left.
struct IsZeroSubTileWeightsRequirement : Framework::Singleton<IsZeroSubTileWeightsRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

}  // namespace Zendrik::Shared
