#pragma once

#include <cstdint>

namespace Tools {

// A number from 0 to below 1 that depends on the given one alone.
struct SinRandom {
  static double GetRandomValue(std::int64_t shift);
};

// Numbers that anybody can foretell who knows the seed and how many were drawn. Each call draws one, whatever its kind.
class PredictedSinRandom {
 public:
  explicit PredictedSinRandom(std::int64_t startSeed) : _startSeed(startSeed) {}

  double NextDouble();
  float NextFloat(float minInclusive, float maxInclusive);
  std::int32_t NextInt(std::int32_t minInclusive, std::int32_t maxExclusive);
  // Starts anew.
  void SetSeed(std::int64_t seed);

 private:
  std::int64_t _startSeed;
  std::int64_t _currentShift = 0;
};

}  // namespace Tools
