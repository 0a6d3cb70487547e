#pragma once

#include <cstdint>

namespace Zendrik::Game::Normalization {

// How far the value has come from the least to the greatest, from 0 to 1. A range of one value is reached with it.
float CalculateNormalizedProgress(std::int64_t currentValue, std::int64_t minValue, std::int64_t maxValue);

}  // namespace Zendrik::Game::Normalization
