#pragma once

#include <cstdint>

namespace Zendrik::Game {

// Draws the board's scenery: which chunks and props stand where. The same seed gives the same scenery as long as
// nothing else draws in between. It decides nothing that counts in the game.
class CustomRandom {
 public:
  static void InitSeed(std::int32_t areaSeed);
  // From min up to, not including, max.
  static std::int32_t Range(std::int32_t min, std::int32_t max);
  // The next number, 0 or more.
  static std::int32_t Seed();
};

}  // namespace Zendrik::Game
