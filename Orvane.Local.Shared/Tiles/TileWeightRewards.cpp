#include "Orvane.Local.Shared/Tiles/TileWeightRewards.h"

#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Tiles/RandomTileWeightReward.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {
namespace {

// Takes any sensible weight to 0, and leaves room for decreases.
constexpr std::int16_t ExhaustingDecrement = 0x3FFF;

TileWeightsData* CurrentSubTileWeights(IUser& user) {
  return user.CurrentPath().DiceRollRandom.SubTileWeights.TryGetValue(user.GetCurrentTile().Id());
}

void LeaveOnly(TileWeightsData& weights, std::string_view keptId) {
  for (const auto& [id, weight] : weights) {
    weight.CurrentWeightDecrement.SetValue(id == keptId ? 0 : ExhaustingDecrement);
  }
}

bool HasWeightLeft(IUser& user, std::string_view tileId, const TileWeightData& weight) {
  return weight.GetWeights(user, user.Metadata().Tiles.Get(tileId)).Current > 0;
}

}  // namespace

AwardResult DecreaseTileWeightReward::Award(IUser& user) const {
  TileWeightData* weight = user.CurrentPath().DiceRollRandom.TileWeights.TryGetValue(user.GetCurrentTile().Id());
  if (weight && (Value < 1 || weight->CurrentWeightDecrement.Value() < MaxShort)) weight->Decrease(Value);
  return Result::Instance();
}

void DecreaseTileWeightReward::DeclareFields(Fields<DecreaseTileWeightReward> fields) {
  fields("value", &DecreaseTileWeightReward::Value, 0);
}

AwardResult DecreaseSubTileWeightReward::Award(IUser& user) const {
  const std::string& last = user.CurrentPath().DiceRollRandom.SubTileIdLast;
  TileWeightsData* weights = CurrentSubTileWeights(user);
  if (TileWeightData* weight = weights && !last.empty() ? weights->TryGetValue(last) : nullptr) weight->Decrease(Value);
  return Result::Instance();
}

void DecreaseSubTileWeightReward::DeclareFields(Fields<DecreaseSubTileWeightReward> fields) {
  fields("value", &DecreaseSubTileWeightReward::Value, 0);
}

AwardResult ResetTileWeightReward::Award(IUser& user) const {
  user.CurrentPath().DiceRollRandom.TileWeights.RestoreAll();
  return Result::Instance();
}

AwardResult ResetSubTileWeightReward::Award(IUser& user) const {
  if (TileWeightsData* weights = CurrentSubTileWeights(user)) {
    const TileDescription& tile = user.GetCurrentTile();
    if (Exists<RandomTileWeightReward>(IsStanding(user) ? *tile.StandReward : *tile.PassReward)) {
      for (const auto& [id, weight] : *weights) user.Metadata().Tiles.Get(id);  // reports an id that names no tile
      weights->RestoreAll();
    }
  }
  return Result::Instance();
}

AwardResult SetTileWeightOneAndOtherZeroReward::Award(IUser& user) const {
  DiceRollRandomSharedData& weights = user.CurrentPath().DiceRollRandom;
  LeaveOnly(weights.TileWeights, TileId);
  TileWeightsData* subTiles = weights.SubTileWeights.TryGetValue(TileId);
  if (subTiles && SubTileId != "none") LeaveOnly(*subTiles, SubTileId);
  return Result::Instance();
}

void SetTileWeightOneAndOtherZeroReward::DeclareFields(Fields<SetTileWeightOneAndOtherZeroReward> fields) {
  fields("tile_id", &SetTileWeightOneAndOtherZeroReward::TileId);
  fields("sub_tile_id", &SetTileWeightOneAndOtherZeroReward::SubTileId);
}

AwardResult ReturnTileWeightsReward::Award(IUser& user) const {
  DiceRollRandomSharedData& weights = user.CurrentPath().DiceRollRandom;
  for (const auto& [id, weight] : weights.TileWeights) {
    weight.Restore();
    if (TileWeightsData* subTiles = weights.SubTileWeights.TryGetValue(id)) subTiles->RestoreAll();
  }
  return Result::Instance();
}

RequirementResult IsZeroTileWeightsRequirement::Check(IUser& user) const {
  for (const auto& [id, weight] : user.CurrentPath().DiceRollRandom.TileWeights) {
    if (weight.UseInPoolWeight.Value() && HasWeightLeft(user, id, weight)) return CheckLeft::Instance();
  }
  return {};
}

RequirementResult IsZeroSubTileWeightsRequirement::Check(IUser& user) const {
  if (const TileWeightsData* weights = CurrentSubTileWeights(user)) {
    for (const auto& [id, weight] : *weights) {
      if (HasWeightLeft(user, id, weight)) return CheckLeft::Instance();
    }
  }
  return {};
}

}  // namespace Zendrik::Shared
