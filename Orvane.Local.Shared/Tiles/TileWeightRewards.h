#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// The dice choose by weight to which kind of tile the player goes: the more weight a kind has left, the more likely it
// is. Some tiles also turn into another kind, a sub-tile, which is chosen in the same way. These rewards change the
// player's weights, and the requirements check them.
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

// Some tiles turn into another kind when the player reaches them. The kind is drawn at random by weight. If this
// happens to the current tile in this step, all kinds that it can turn into get their full weight back.
struct ResetSubTileWeightReward : Framework::Singleton<ResetSubTileWeightReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// From now on, the dice only lead to tiles of the kind TileId, because all other kinds lose their weight. If these
// tiles turn into another kind when the player reaches them, it is always SubTileId, unless that is "none".
// ReturnTileWeightsReward undoes all this.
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

// Met if the player has landed on all kinds of tile so often that none has any weight left, and the dice can't choose
// between them any more. Kinds without the flag UseInPoolWeight are ignored.
struct IsZeroTileWeightsRequirement : Framework::Singleton<IsZeroTileWeightsRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

// Some tiles turn into another kind, which is drawn at random by weight. Met if none of the kinds that the current tile
// can turn into has any weight left.
struct IsZeroSubTileWeightsRequirement : Framework::Singleton<IsZeroSubTileWeightsRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

}  // namespace Zendrik::Shared
