/*
 * Stores only how much of a kind's weight is used up, and derives the rest from the configured
 * DefaultWeight at each call.
 */
#include "Orvane.Local.Shared/Tiles/TileWeightData.h"

#include <algorithm>

#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"

namespace Zendrik::Shared {

TileWeightData::Weights TileWeightData::GetWeights(IUser& user, const TileDescription& tile) const {
  const Nesting nesting(tile);  // throws an error if the configuration's amounts refer to each other in a circle
  const std::int64_t full = tile.DefaultWeight->GetLong(user);
  // More can be used up than the kind has: with 100 in full and 16383 used up, this gives 0.
  const std::int64_t left = std::max<std::int64_t>(full - CurrentWeightDecrement.Value(), 0);
  return {.Current = left, .Default = full};
}

void TileWeightData::Decrease(int step) {
  // Giving back more than was used up stops at the full weight: 30 used up and a step of -50 store
  // 0.
  const int usedUp = std::clamp<int>(CurrentWeightDecrement.Value() + step, 0, MaxShort);
  CurrentWeightDecrement.SetValue(static_cast<std::int16_t>(usedUp));
}

void TileWeightsData::RestoreAll() {
  for (const auto& [id, weight] : *this) weight.Restore();
}

}  // namespace Zendrik::Shared
