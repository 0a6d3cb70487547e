#include "Zendrik.Scripts/Common/Numbers/Normalization.h"

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {

float Normalization::CalculateNormalizedProgress(std::int64_t currentValue, std::int64_t minValue,
                                                 std::int64_t maxValue) {
  // Russian: "must be less than"
  if (maxValue < minValue) throw Framework::ArgumentRangeError("minValue должен быть меньше maxValue");
  if (maxValue == minValue) return currentValue < minValue ? 0 : 1;

  // The distance between two numbers may be too large for a std::int64_t, so it is calculated as a std::uint64_t.
  const auto distanceFromMin = [=](std::int64_t value) {
    return static_cast<float>(static_cast<std::uint64_t>(value) - static_cast<std::uint64_t>(minValue));
  };
  return distanceFromMin(std::clamp(currentValue, minValue, maxValue)) / distanceFromMin(maxValue);
}

}  // namespace Zendrik::Game
