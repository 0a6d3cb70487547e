#include "Zendrik.Scripts/Common/Random/CustomRandom.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {
namespace {

// The last four random numbers, from which the next one is calculated.
std::int32_t X, Y, Z, W;

}  // namespace

// Each area of the board has a seed of its own.
void CustomRandom::InitSeed(std::int32_t areaSeed) {
  const auto seed = static_cast<float>(areaSeed);

  // Each random number is made from the four before it.
  X = static_cast<std::int32_t>(seed * 0.5f);
  Y = static_cast<std::int32_t>(seed * 0.9f);
  Z = areaSeed;
  W = static_cast<std::int32_t>(seed * 0.8f);
  Engine::Logger::Log(fmt::format("Seed = {0}", areaSeed));
}

// `Seed` returns the next random number.
std::int32_t CustomRandom::Range(std::int32_t min, std::int32_t max) {
  if (max <= min) throw Framework::ArgumentRangeError(fmt::format("Nothing lies between {} and {}.", min, max));

  // The count may be too large for a std::int32_t, so it is calculated as a std::uint32_t.
  const std::uint32_t count = static_cast<std::uint32_t>(max) - static_cast<std::uint32_t>(min);
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(min) + static_cast<std::uint32_t>(Seed()) % count);
}

// Despite its name, this returns the next random number. Mixing the bits like this is called xorshift.
std::int32_t CustomRandom::Seed() {
  std::int32_t t = X ^ (X << 11);
  t ^= t >> 8;
  X = Y;
  Y = Z;
  Z = W;
  W = t ^ W ^ (W >> 19);
  return W;
}

}  // namespace Zendrik::Game
