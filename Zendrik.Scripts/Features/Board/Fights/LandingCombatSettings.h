#pragma once

#include <span>
#include <vector>

#include "Engine/Content/DataAsset.h"

namespace Zendrik::Game {

// Where the zombies of a fight come from and where they stop. Angles are degrees from the way that the tile faces.
struct LandingCombatSettings : Engine::DataAsset {
  float SpawnAngle = 50;  // the width of the fan from which they come
  float MinFirstZombieSpawnAngle = 3, MaxFirstZombieSpawnAngle = 10;
  float StandRadius = 2;
  float MinStandAngle = -55, MaxStandAngle = 55;

  // They fill the arc in their order, each with room by its size.
  std::vector<float> StandAngles(std::span<const float> sizes) const;
  float SpawnAngleOf(std::size_t index, std::size_t count, bool isFirstShowing) const;

  using Self = LandingCombatSettings;
  static constexpr Framework::Members<&Self::SpawnAngle, &Self::MinFirstZombieSpawnAngle,
                                      &Self::MaxFirstZombieSpawnAngle, &Self::StandRadius, &Self::MinStandAngle,
                                      &Self::MaxStandAngle>
      DeclareFields;
};

}  // namespace Zendrik::Game
