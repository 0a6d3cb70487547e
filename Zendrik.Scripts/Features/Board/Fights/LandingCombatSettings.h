#pragma once

#include <span>
#include <vector>

#include "Engine/Content/DataAsset.h"

namespace Zendrik::Game {

// Where the zombies of a fight appear, and where they stop in front of the player. An angle of 0 degrees is straight
// ahead on the path; to the left, angles are negative.
struct LandingCombatSettings : Engine::DataAsset {
  float SpawnAngle = 50;  // for a value of 50, zombies appear between -25 and 25 degrees
  // A boss appears at a random angle between these two. So does an introduced zombie that can't come along the road.
  float MinFirstZombieSpawnAngle = 3, MaxFirstZombieSpawnAngle = 10;
  // The zombies stop on an arc with this radius, between these two angles.
  float StandRadius = 2;
  float MinStandAngle = -55, MaxStandAngle = 55;

  // A zombie of twice the size gets twice as much room on the arc.
  std::vector<float> StandAngles(std::span<const float> sizes) const;
  float SpawnAngleOf(std::size_t index, std::size_t count, bool isFirstShowing) const;

  using Self = LandingCombatSettings;
  static constexpr Framework::Members<&Self::SpawnAngle, &Self::MinFirstZombieSpawnAngle,
                                      &Self::MaxFirstZombieSpawnAngle, &Self::StandRadius, &Self::MinStandAngle,
                                      &Self::MaxStandAngle>
      DeclareFields;
};

}  // namespace Zendrik::Game
