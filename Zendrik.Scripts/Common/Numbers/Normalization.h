#pragma once

#include <cstdint>

namespace Zendrik::Game::Normalization {

// 15 between 10 and 20 gives 0.5. Values outside the range give 0 or 1.
float CalculateNormalizedProgress(std::int64_t currentValue, std::int64_t minValue, std::int64_t maxValue);

}  // namespace Zendrik::Game::Normalization
