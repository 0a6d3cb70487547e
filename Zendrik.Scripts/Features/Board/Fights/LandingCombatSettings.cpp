#include "Zendrik.Scripts/Features/Board/Fights/LandingCombatSettings.h"

#include <numeric>

#include "Engine/Geometry/Random.h"

namespace Zendrik::Game {
namespace {
const Engine::Register<LandingCombatSettings> classes;
}  // namespace

// If the arc goes from -30 to 30 degrees, two equal zombies stop at -15 and 15.
std::vector<float> LandingCombatSettings::StandAngles(std::span<const float> sizes) const {
  const float totalSize = std::accumulate(sizes.begin(), sizes.end(), 0.0f);
  std::vector<float> angles;
  float begin = MinStandAngle;  // where the next zombie's part of the arc begins
  for (const float size : sizes) {
    // If no zombie has a size, all parts are equal.
    const float share = totalSize > 0 ? size / totalSize : 1 / static_cast<float>(sizes.size());
    const float width = (MaxStandAngle - MinStandAngle) * share;
    angles.push_back(begin + width / 2);  // the zombie stands in the middle of its part
    begin += width;
  }
  return angles;
}

float LandingCombatSettings::SpawnAngleOf(std::size_t index, std::size_t count, bool isFirstShowing) const {
  // A zombie that the camera introduces appears almost straight ahead.
  if (isFirstShowing) return Engine::Random::Range(MinFirstZombieSpawnAngle, MaxFirstZombieSpawnAngle);

  // The range SpawnAngle is divided into equal parts, and each zombie appears in the middle of its part. If the range
  // has 60 degrees, two zombies appear at -15 and 15.
  const float fromLeft = (static_cast<float>(index) + 0.5f) * SpawnAngle / static_cast<float>(count);
  return fromLeft - SpawnAngle / 2;
}

}  // namespace Zendrik::Game
