#pragma once

#include <cstdint>

namespace Zendrik::Game {

// The random numbers that decide how the board looks, such as where trees stand. With the same seed, the board looks
// the same again, so nothing else may draw numbers here in between. These numbers have no influence on what the player
// wins.
class CustomRandom {
 public:
  static void InitSeed(std::int32_t areaSeed);
  // Returns a random number from `min` to `max` - 1. Throws an ArgumentRangeError if `max` isn't greater than `min`.
  static std::int32_t Range(std::int32_t min, std::int32_t max);
  // Returns the next random number, which is 0 or more.
  static std::int32_t Seed();
};

}  // namespace Zendrik::Game
