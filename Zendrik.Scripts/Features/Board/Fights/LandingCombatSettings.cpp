#include "Zendrik.Scripts/Features/Board/Fights/LandingCombatSettings.h"

#include <numeric>

#include "Engine/Geometry/Random.h"

namespace Zendrik::Game {
namespace {
const Engine::Register<LandingCombatSettings> classes;
}  // namespace

std::vector<float> LandingCombatSettings::StandAngles(std::span<const float> sizes) const {
  const float total = std::accumulate(sizes.begin(), sizes.end(), 0.0f);
  std::vector<float> angles;
  float taken = MinStandAngle;
  for (const float size : sizes) {
    const float room =
        (MaxStandAngle - MinStandAngle) * (total > 0 ? size / total : 1 / static_cast<float>(sizes.size()));
    angles.push_back(taken + room / 2);
    taken += room;
  }
  return angles;
}

float LandingCombatSettings::SpawnAngleOf(std::size_t index, std::size_t count, bool isFirstShowing) const {
  if (isFirstShowing) return Engine::Random::Range(MinFirstZombieSpawnAngle, MaxFirstZombieSpawnAngle);
  return (static_cast<float>(index) + 0.5f) * SpawnAngle / static_cast<float>(count) - SpawnAngle / 2;
}

}  // namespace Zendrik::Game
