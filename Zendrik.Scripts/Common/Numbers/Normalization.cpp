#include "Zendrik.Scripts/Common/Numbers/Normalization.h"

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {

float Normalization::CalculateNormalizedProgress(std::int64_t currentValue, std::int64_t minValue,
                                                 std::int64_t maxValue) {
  if (maxValue < minValue) throw Framework::ArgumentRangeError("minValue должен быть меньше maxValue");
  if (maxValue == minValue) return currentValue < minValue ? 0 : 1;
  // Unsigned, because the widest ranges do not fit a signed number.
  const auto fromMin = [=](std::int64_t value) {
    return static_cast<float>(static_cast<std::uint64_t>(value) - static_cast<std::uint64_t>(minValue));
  };
  return fromMin(std::clamp(currentValue, minValue, maxValue)) / fromMin(maxValue);
}

}  // namespace Zendrik::Game
