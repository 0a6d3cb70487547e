/*
 * Turns a seed plus a running count into repeatable fractions through a sine, then scales them to
 * the requested range.
 */
#include "Orvane.Tools/Random/SinRandom.h"

#include <cmath>

#include "Orvane.Framework/Numbers/Convert.h"

namespace Tools {

double SinRandom::GetRandomValue(std::int64_t shift) {
  // This takes the first 32 binary digits of a sine. The last 16 of them look random.
  const std::int64_t digits = Framework::ToInteger(std::sin(static_cast<double>(shift)) * 0x1p32);
  // The mask also makes negative digits positive: -1 becomes 65535, just below 1 after the
  // division.
  return static_cast<double>(digits & 0xFFFF) / 0x1p16;
}

double PredictedSinRandom::NextDouble() {
  // Neighbouring seeds overlap: the second number of seed 5 is the first of seed 6.
  return SinRandom::GetRandomValue(_startSeed + _currentShift++);
}

float PredictedSinRandom::NextFloat(float minInclusive, float maxInclusive) {
  return static_cast<float>((maxInclusive - minInclusive) * NextDouble()) + minInclusive;
}

std::int32_t PredictedSinRandom::NextInt(std::int32_t minInclusive, std::int32_t maxExclusive) {
  // The difference must fit in 32 bits. From 3 to 7, a draw of 0.75 gives 3 + 3 = 6.
  return Framework::ToInteger<std::int32_t>((maxExclusive - minInclusive) * NextDouble()) + minInclusive;
}

void PredictedSinRandom::SetSeed(std::int64_t seed) {
  *this = PredictedSinRandom(seed);
}

}  // namespace Tools
