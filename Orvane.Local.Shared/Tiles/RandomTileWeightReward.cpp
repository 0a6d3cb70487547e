#include "Orvane.Local.Shared/Tiles/RandomTileWeightReward.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Randoms/RandomEntry.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {
namespace {

using SubTileCandidates = std::vector<RandomEntry<const TileDescription*>>;

SubTileCandidates CollectSubTiles(IUser& user, const std::vector<std::string>& ids, const TileWeightsData& weights) {
  SubTileCandidates candidates;
  for (const std::string& id : ids) {
    const TileWeightData* weight = weights.TryGetValue(id);
    if (!weight) continue;
    const TileDescription& tile = user.Metadata().Tiles.Get(id);
    if (const std::int64_t left = weight->GetWeights(user, tile).Current; left > 0) candidates.push_back({left, &tile});
  }
  return candidates;
}

}  // namespace

bool IsStanding(IUser& user) {
  return user.GetCounter("step").Amount() < 1;
}

AwardResult RandomTileWeightReward::Award(IUser& user) const {
  DiceRollRandomSharedData& dice = user.CurrentPath().DiceRollRandom;
  dice.SubTileIdLast.clear();
  const TileDescription* tile = user.CurrentPath().GraphData.CurrentTile();
  const TileWeightsData* weights = tile ? dice.SubTileWeights.TryGetValue(tile->Id()) : nullptr;
  if (!weights) return FailedResult::Instance();

  SubTileCandidates candidates = CollectSubTiles(user, Tiles, *weights);
  if (candidates.empty()) {
    for (const std::string& id : Tiles) {
      if (TileWeightData* weight = weights->TryGetValue(id)) weight->Restore();
    }
    candidates = CollectSubTiles(user, Tiles, *weights);
    if (candidates.empty()) return FailedResult::Instance();
  }

  const TileDescription& chosen = *user.GetRandom(Random).RandomElementByWeight(candidates)->Value;
  dice.SubTileIdLast = chosen.Id();
  const Nesting nesting(chosen);
  if (IsStanding(user)) return std::make_unique<StandResult>(chosen, chosen.StandReward->Award(user));
  return std::make_unique<PassResult>(chosen, chosen.PassReward->Award(user));
}

void RandomTileWeightReward::DeclareFields(Fields<RandomTileWeightReward> fields) {
  fields("random", &RandomTileWeightReward::Random);
  fields("tiles", &RandomTileWeightReward::Tiles);
}

}  // namespace Zendrik::Shared
