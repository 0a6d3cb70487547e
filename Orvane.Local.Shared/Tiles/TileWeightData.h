#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// How much of one kind of tile's weight the player has used up.
struct TileWeightData : CompositeData {
  struct Weights {
    std::int64_t Current;
    std::int64_t Default;
  };

  BoolData UseInPoolWeight{*this, "use_in_pool_weight"};
  ShortData CurrentWeightDecrement{*this, "current_weight", 0, MaxShort};

  Weights GetWeights(IUser& user, const TileDescription& tile) const;
  // Stays within the bounds of the decrement.
  void Decrease(int step);
  void Restore() { CurrentWeightDecrement.SetValue(0); }
};

// By tile id.
struct TileWeightsData : DictionaryData<std::string, TileWeightData> {
  TileWeightsData() : DictionaryData(MaxInt, {}) {}

  void RestoreAll();
};

// What steers the dice. No rule adds entries: they come with the player.
struct DiceRollRandomSharedData : CompositeData {
  Child<TileWeightsData> TileWeights{*this, "tile_weights"};
  // For the tiles that turn into one of several others.
  DictionaryData<std::string, TileWeightsData> SubTileWeights{*this, "sub_tile_weights", MaxInt, {}};
  // What the last of them turned into. It is not saved, so only the action that drew it may rely on it.
  std::string SubTileIdLast;
};

}  // namespace Zendrik::Shared
