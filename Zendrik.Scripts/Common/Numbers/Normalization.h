#pragma once

#include <cstdint>

namespace Zendrik::Game::Normalization {

// Returns how far a value has come on its way from `minValue` to `maxValue`: 15 between 10 and 20 gives 0.5. Values
// outside the range give 0 or 1. If `minValue` and `maxValue` are the same, a smaller value gives 0, and every other
// value 1. Throws an ArgumentRangeError if `maxValue` is less than `minValue`.
float CalculateNormalizedProgress(std::int64_t currentValue, std::int64_t minValue, std::int64_t maxValue);

}  // namespace Zendrik::Game::Normalization
