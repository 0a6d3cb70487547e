#include "Zendrik.Scripts/Features/Board/Forks/ForkScreenConfiguration.h"

#include <functional>

namespace Zendrik::Game {
namespace {

const Engine::Register<ForkScreenConfiguration> classes;

// `weightOf` chooses what counts: how difficult the tiles are (TryGetDifficulty), or how much loot they have
// (TryGetLoot).
float AverageWeight(std::span<const std::string> tileIds, const TileWeight& weights,
                    std::optional<int> (TileWeight::*weightOf)(std::string_view) const) {
  if (tileIds.empty()) return 0;
  float sum = 0;
  for (const std::string& id : tileIds) {
    const std::optional<int> weight = std::invoke(weightOf, weights, id);
    sum += static_cast<float>(weight.value_or(0));
  }
  return sum / static_cast<float>(tileIds.size());
}

}  // namespace

int ForkScreenConfiguration::GetPathDifficulty(std::span<const std::string> tileIds) const {
  return GetClosestRangeValue(AverageWeight(tileIds, Weights, &TileWeight::TryGetDifficulty), DifficultyRanges);
}

int ForkScreenConfiguration::GetPathLoot(std::span<const std::string> tileIds) const {
  return GetClosestRangeValue(AverageWeight(tileIds, Weights, &TileWeight::TryGetLoot), LootRanges);
}

// Returns how difficult a way is, or how much loot it has. `pathValue` is the average weight of its tiles. If the
// ranges have the thresholds 0, 3 and 6, a weight of 4 falls into the second range.
int ForkScreenConfiguration::GetClosestRangeValue(float pathValue, const std::vector<Range>& ranges) {
  Range closest = ranges.at(0);  // counts if no threshold is below the weight
  for (const Range& range : ranges) {
    const bool isBelow = range.Threshold < pathValue;
    if (isBelow && range.Threshold > closest.Threshold) closest = range;
  }
  return closest.Value;
}

}  // namespace Zendrik::Game
