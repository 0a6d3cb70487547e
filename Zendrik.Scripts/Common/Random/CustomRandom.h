#pragma once

#include <cstdint>

namespace Zendrik::Game {

// Random numbers for scenery, such as where trees stand. After InitSeed with the same seed, they are the same again,
// and so is a board that is built in the same order. While the board is being built, nothing else may take numbers from
// here. What the player wins doesn't depend on them.
class CustomRandom {
 public:
  static void InitSeed(std::int32_t areaSeed);
  // Returns a random number from `min` to `max` - 1.
  static std::int32_t Range(std::int32_t min, std::int32_t max);
  // Returns the next random number, which is 0 or more.
  static std::int32_t Seed();
};

}  // namespace Zendrik::Game
