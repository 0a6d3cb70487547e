#include "Zendrik.Scripts/Features/Board/Forks/ForkScreenConfiguration.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ForkScreenConfiguration> classes;

float MeanWeight(std::span<const std::string> tileIds, const TileWeight& weights,
                 std::optional<int> (TileWeight::*weightOf)(std::string_view) const) {
  float sum = 0;
  for (const std::string& id : tileIds) sum += static_cast<float>((weights.*weightOf)(id).value_or(0));
  return tileIds.empty() ? 0 : sum / static_cast<float>(tileIds.size());
}

}  // namespace

int ForkScreenConfiguration::GetPathDifficulty(std::span<const std::string> tileIds) const {
  return GetClosestRangeValue(MeanWeight(tileIds, Weights, &TileWeight::TryGetDifficulty), DifficultyRanges);
}

int ForkScreenConfiguration::GetPathLoot(std::span<const std::string> tileIds) const {
  return GetClosestRangeValue(MeanWeight(tileIds, Weights, &TileWeight::TryGetLoot), LootRanges);
}

int ForkScreenConfiguration::GetClosestRangeValue(float pathValue, const std::vector<Range>& ranges) {
  Range closest = ranges.at(0);
  for (const Range& range : ranges) {
    if (range.Threshold < pathValue && range.Threshold > closest.Threshold) closest = range;
  }
  return closest.Value;
}

}  // namespace Zendrik::Game
