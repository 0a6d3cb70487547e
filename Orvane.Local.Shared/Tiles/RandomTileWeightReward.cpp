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

// The candidates are the kinds into which the current tile can turn.
SubTileCandidates CollectSubTiles(IUser& user, const std::vector<std::string>& ids, const TileWeightsData& weights) {
  SubTileCandidates candidates;
  for (const std::string& id : ids) {
    const TileWeightData* const weight = weights.TryGetValue(id);
    if (!weight) continue;

    const TileDescription& kind = user.Metadata().Tiles.Get(id);
    const std::int64_t weightLeft = weight->GetWeights(user, kind).Current;
    if (weightLeft > 0) candidates.push_back({weightLeft, &kind});
  }
  return candidates;
}

// Draws the kind into which the current tile turns, or returns null if it can't turn into any. After each draw, the
// tile's rewards usually take some weight from the drawn kind (DecreaseSubTileWeightReward).
const TileDescription* DrawSubTile(IUser& user, const std::vector<std::string>& ids, std::string_view randomId) {
  const TileDescription* const current = user.CurrentPath().GraphData.CurrentTile();
  if (!current) return nullptr;
  const TileWeightsData* const weights = user.CurrentPath().DiceRollRandom.SubTileWeights.TryGetValue(current->Id());
  if (!weights) return nullptr;

  SubTileCandidates candidates = CollectSubTiles(user, ids, *weights);
  if (candidates.empty()) {
    // The player has had all kinds so often that no weight is left. A new round begins, with the full weights.
    for (const std::string& id : ids) {
      if (TileWeightData* const weight = weights->TryGetValue(id)) weight->Restore();
    }
    candidates = CollectSubTiles(user, ids, *weights);
  }
  if (candidates.empty()) return nullptr;
  return user.GetRandom(randomId).RandomElementByWeight(candidates)->Value;
}

}  // namespace

bool IsStanding(IUser& user) {
  return user.GetCounter("step").Amount() < 1;
}

// The current tile turns into another kind, which is drawn at random: the player gets the reward of that kind, and the
// client shows it. On the path, the tile keeps its own kind, so it can turn into another one the next time.
AwardResult RandomTileWeightReward::Award(IUser& user) const {
  // Other rewards read SubTileIdLast. They shouldn't find an older kind there if the draw fails.
  std::string& lastId = user.CurrentPath().DiceRollRandom.SubTileIdLast;
  lastId.clear();
  const TileDescription* const drawn = DrawSubTile(user, Tiles, Random);
  if (!drawn) return FailedResult::Instance();
  lastId = drawn->Id();

  const Nesting nesting(*drawn);  // throws an error if the rewards of tiles lead to each other in a circle
  if (IsStanding(user)) return std::make_unique<StandResult>(*drawn, drawn->StandReward->Award(user));
  return std::make_unique<PassResult>(*drawn, drawn->PassReward->Award(user));
}

void RandomTileWeightReward::DeclareFields(Fields<RandomTileWeightReward> fields) {
  fields("random", &RandomTileWeightReward::Random);
  fields("tiles", &RandomTileWeightReward::Tiles);
}

}  // namespace Zendrik::Shared
