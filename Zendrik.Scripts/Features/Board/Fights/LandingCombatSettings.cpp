#include "Zendrik.Scripts/Features/Board/Fights/LandingCombatSettings.h"

#include <numeric>

#include "Engine/Geometry/Random.h"

namespace Zendrik::Game {
namespace {
const Engine::Register<LandingCombatSettings> classes;
}  // namespace

// Divides the arc in front of the player among the zombies, and returns the angle at which each of them stops. Larger
// zombies get a larger part of the arc. If the arc goes from -30 to 30 degrees, two equal zombies stop at -15 and 15.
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

// Returns the angle at which the zombie with this index appears. Straight ahead on the path is 0 degrees.
float LandingCombatSettings::SpawnAngleOf(std::size_t index, std::size_t count, bool isFirstShowing) const {
  // A zombie that the camera introduces appears almost straight ahead.
  if (isFirstShowing) return Engine::Random::Range(MinFirstZombieSpawnAngle, MaxFirstZombieSpawnAngle);

  // A zombie that the camera doesn't introduce appears within SpawnAngle degrees. This range is divided into equal
  // parts, one for each zombie, and the zombie appears in the middle of its part. If SpawnAngle is 60, two zombies
  // appear at -15 and 15 degrees.
  const float fromLeft = (static_cast<float>(index) + 0.5f) * SpawnAngle / static_cast<float>(count);
  return fromLeft - SpawnAngle / 2;
}

}  // namespace Zendrik::Game
