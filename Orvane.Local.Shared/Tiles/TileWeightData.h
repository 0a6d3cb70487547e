#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// How much of a kind's weight the player has used up, usually by landing on such a tile.
struct TileWeightData : CompositeData {
  struct Weights {
    std::int64_t Current;
    std::int64_t Default;
  };

  // If this is false, IsZeroTileWeightsRequirement ignores this kind of tile.
  BoolData UseInPoolWeight{*this, "use_in_pool_weight"};
  ShortData CurrentWeightDecrement{*this, "current_weight", 0, MaxShort};

  Weights GetWeights(IUser& user, const TileDescription& tile) const;
  // A negative step gives some weight back.
  void Decrease(int step);
  void Restore() { CurrentWeightDecrement.SetValue(0); }
};

// The keys are the ids of the kinds of tile.
struct TileWeightsData : DictionaryData<std::string, TileWeightData> {
  TileWeightsData() : DictionaryData(MaxInt, {}) {}

  void RestoreAll();
};

// A new player must get a weight for every kind of tile that the dice should choose, because none are added later.
struct DiceRollRandomSharedData : CompositeData {
  Child<TileWeightsData> TileWeights{*this, "tile_weights"};
  // Some tiles turn into another kind when the player reaches them (RandomTileWeightReward). This holds, by the id of
  // such a tile, the weights of the kinds that it can turn into.
  DictionaryData<std::string, TileWeightsData> SubTileWeights{*this, "sub_tile_weights", MaxInt, {}};
  // The id of the kind that a tile turned into last, or empty. It isn't saved, so a rule may only use it in the same
  // action in which the tile turned.
  std::string SubTileIdLast;
};

}  // namespace Zendrik::Shared
