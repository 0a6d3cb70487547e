#include "Orvane.Local.Shared/Tiles/TileWeightRewards.h"

#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Tiles/RandomTileWeightReward.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {
namespace {

// No kind of tile has as much weight as this. So if this much is used up, the kind can't be drawn any more.
constexpr std::int16_t ExhaustingDecrement = 0x3FFF;

// Returns null if the current tile doesn't turn into other kinds.
TileWeightsData* CurrentSubTileWeights(IUser& user) {
  return user.CurrentPath().DiceRollRandom.SubTileWeights.TryGetValue(user.GetCurrentTile().Id());
}

// Only the kept kind can still be drawn.
void KeepWeightOnlyOf(std::string_view keptId, TileWeightsData& weights) {
  for (const auto& [id, weight] : weights) {
    if (id == keptId) {
      weight.Restore();
    } else {
      weight.CurrentWeightDecrement.SetValue(ExhaustingDecrement);
    }
  }
}

bool HasWeightLeft(IUser& user, std::string_view tileId, const TileWeightData& weight) {
  return weight.GetWeights(user, user.Metadata().Tiles.Get(tileId)).Current > 0;
}

// Some tiles turn into another kind when the player stops on them, others when the player passes them.
bool TurnsIntoSubTileNow(IUser& user) {
  const TileDescription& tile = user.GetCurrentTile();
  const Reward& reward = IsStanding(user) ? *tile.StandReward : *tile.PassReward;
  return Exists<RandomTileWeightReward>(reward);  // this is the reward that turns the tile
}

}  // namespace

// Each kind of tile has a weight. The kind on which the player is loses some, so the dice lead there less often.
AwardResult DecreaseTileWeightReward::Award(IUser& user) const {
  TileWeightData* const weight = user.CurrentPath().DiceRollRandom.TileWeights.TryGetValue(user.GetCurrentTile().Id());
  if (!weight) return Result::Instance();  // the dice never choose this kind by weight

  // The decrement can't get greater than MaxShort. To write it again would only wake up those who watch it for changes.
  const bool isAtLimit = weight->CurrentWeightDecrement.Value() == MaxShort;
  const bool changesNothing = isAtLimit && Value > 0;
  if (!changesNothing) weight->Decrease(Value);
  return Result::Instance();
}

void DecreaseTileWeightReward::DeclareFields(Fields<DecreaseTileWeightReward> fields) {
  fields("value", &DecreaseTileWeightReward::Value, 0);
}

// Some tiles turn into another kind, which is drawn by weight. The last drawn kind gets less likely the next time.
AwardResult DecreaseSubTileWeightReward::Award(IUser& user) const {
  const std::string& lastDrawnId = user.CurrentPath().DiceRollRandom.SubTileIdLast;
  TileWeightsData* const weights = CurrentSubTileWeights(user);
  if (!weights || lastDrawnId.empty()) return Result::Instance();

  if (TileWeightData* const weight = weights->TryGetValue(lastDrawnId)) weight->Decrease(Value);
  return Result::Instance();
}

void DecreaseSubTileWeightReward::DeclareFields(Fields<DecreaseSubTileWeightReward> fields) {
  fields("value", &DecreaseSubTileWeightReward::Value, 0);
}

AwardResult ResetTileWeightReward::Award(IUser& user) const {
  user.CurrentPath().DiceRollRandom.TileWeights.RestoreAll();
  return Result::Instance();
}

// Some tiles turn into another kind when the player reaches them. It is drawn by weight, and a kind usually loses some
// whenever it is drawn. This gives all those kinds their full weight back. It is meant for the moment in which the tile
// turns, and does nothing at any other time.
AwardResult ResetSubTileWeightReward::Award(IUser& user) const {
  TileWeightsData* const weights = CurrentSubTileWeights(user);
  const bool turnsNow = weights && TurnsIntoSubTileNow(user);
  if (!turnsNow) return Result::Instance();

  // This checks all ids before anything is changed: Get throws an error if the configuration has no tile with this id.
  for (const auto& [id, weight] : *weights) user.Metadata().Tiles.Get(id);
  weights->RestoreAll();
  return Result::Instance();
}

// The dice choose a kind of tile by its weight. Now only TileId has any, so they lead there if they can. Some tiles
// turn into another kind when the player reaches them. If these do, they now always turn into SubTileId.
AwardResult SetTileWeightOneAndOtherZeroReward::Award(IUser& user) const {
  DiceRollRandomSharedData& weights = user.CurrentPath().DiceRollRandom;
  KeepWeightOnlyOf(TileId, weights.TileWeights);

  TileWeightsData* const subTiles = weights.SubTileWeights.TryGetValue(TileId);
  if (subTiles && SubTileId != "none") KeepWeightOnlyOf(SubTileId, *subTiles);
  return Result::Instance();
}

void SetTileWeightOneAndOtherZeroReward::DeclareFields(Fields<SetTileWeightOneAndOtherZeroReward> fields) {
  fields("tile_id", &SetTileWeightOneAndOtherZeroReward::TileId);
  fields("sub_tile_id", &SetTileWeightOneAndOtherZeroReward::SubTileId);
}

// The dice choose tiles by the weight of their kind, which loses some when the player lands there. Now all kinds get
// their full weight back. So do the sub-tiles, the kinds that a tile can turn into.
AwardResult ReturnTileWeightsReward::Award(IUser& user) const {
  DiceRollRandomSharedData& weights = user.CurrentPath().DiceRollRandom;
  for (const auto& [id, weight] : weights.TileWeights) {
    weight.Restore();
    if (TileWeightsData* const subTiles = weights.SubTileWeights.TryGetValue(id)) subTiles->RestoreAll();
  }
  return Result::Instance();
}

// Each kind of tile has a weight, and usually loses some whenever the player lands on it. This is met once no kind has
// any left.
RequirementResult IsZeroTileWeightsRequirement::Check(IUser& user) const {
  for (const auto& [id, weight] : user.CurrentPath().DiceRollRandom.TileWeights) {
    const bool counts = weight.UseInPoolWeight.Value();  // kinds without this flag are ignored
    if (counts && HasWeightLeft(user, id, weight)) return CheckLeft::Instance();
  }
  return {};  // met
}

// Some tiles turn into another kind, which is drawn by weight. This is met once none of these kinds has any weight
// left, or if the current tile isn't such a tile.
RequirementResult IsZeroSubTileWeightsRequirement::Check(IUser& user) const {
  const TileWeightsData* const weights = CurrentSubTileWeights(user);
  if (!weights) return {};  // met

  for (const auto& [id, weight] : *weights) {
    if (HasWeightLeft(user, id, weight)) return CheckLeft::Instance();  // not met
  }
  return {};
}

}  // namespace Zendrik::Shared
