#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// Rewards that change the weights in DiceRollRandomSharedData, and requirements that check them. A kind of tile that
// has no entry there is ignored. A sub-tile is a kind that another tile can turn into.
namespace Zendrik::Shared {

// Uses up some weight of the kind of tile that the player is on, so that the dice lead there less often.
struct DecreaseTileWeightReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::int16_t Value = 1;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<DecreaseTileWeightReward> fields);
};

// Some tiles turn into another kind of tile, which is drawn at random by weight. If the current tile has just done so,
// this uses up some weight of that kind, so that it comes less often.
struct DecreaseSubTileWeightReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::int16_t Value = 1;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<DecreaseSubTileWeightReward> fields);
};

// Gives all kinds of tile their full weight back, so that the dice can lead to each of them again. The weights of
// sub-tiles, the kinds that some tiles turn into, stay as they are.
struct ResetTileWeightReward : Framework::Singleton<ResetTileWeightReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// Some tiles turn into another kind, a sub-tile, when the player stops there. Others do so when the player passes them.
// If the current tile turns now, this gives its sub-tiles their full weight back.
struct ResetSubTileWeightReward : Framework::Singleton<ResetSubTileWeightReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// Lets the dice lead only to tiles of the kind TileId, because all other kinds lose their weight. If these tiles turn
// into other kinds, they only turn into SubTileId from now on, unless that is "none".
struct SetTileWeightOneAndOtherZeroReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string TileId;
  std::string SubTileId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetTileWeightOneAndOtherZeroReward> fields);
};

// Undoes SetTileWeightOneAndOtherZeroReward: gives all kinds of tile their full weight back, and also the sub-tiles,
// which are the kinds that some tiles turn into.
struct ReturnTileWeightsReward : Framework::Singleton<ReturnTileWeightsReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// Met if the dice have led to all kinds of tile so often that none has any weight left. Kinds without UseInPoolWeight
// don't count.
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
