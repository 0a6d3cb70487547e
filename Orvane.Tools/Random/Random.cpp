#include "Orvane.Tools/Random/Random.h"

#include <random>

namespace Tools {

Random::Random() : Random((std::int64_t{std::random_device()()} << 32) + std::random_device()()) {}

// This is the generator SplitMix64: it counts up by a large number, and mixes the bits of the count.
int Random::Next(int end) {
  _state += 0x9E3779B97F4A7C15;
  std::uint64_t bits = _state;
  bits = (bits ^ (bits >> 30)) * 0xBF58476D1CE4E5B9;
  bits = (bits ^ (bits >> 27)) * 0x94D049BB133111EB;
  bits ^= bits >> 31;

  // `bits >> 32` is a number from 0 to below 2^32. Multiplied by `end` and divided by 2^32, it becomes a number from 0
  // to below `end`.
  return static_cast<int>((bits >> 32) * static_cast<std::uint64_t>(end) >> 32);
}

}  // namespace Tools
