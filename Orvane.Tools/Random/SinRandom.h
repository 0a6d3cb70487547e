#pragma once

#include <cstdint>

namespace Tools {

// Returns a number from 0 to below 1 that looks random, but is always the same for the same `shift`.
struct SinRandom {
  static double GetRandomValue(std::int64_t shift);
};

// Random numbers that the seed determines. Each call uses up one number of the sequence, whichever type it returns.
class PredictedSinRandom {
 public:
  explicit PredictedSinRandom(std::int64_t startSeed) : _startSeed(startSeed) {}

  double NextDouble();
  float NextFloat(float minInclusive, float maxInclusive);
  std::int32_t NextInt(std::int32_t minInclusive, std::int32_t maxExclusive);
  // Starts a new sequence.
  void SetSeed(std::int64_t seed);

 private:
  std::int64_t _startSeed;
  std::int64_t _currentShift = 0;
};

}  // namespace Tools
