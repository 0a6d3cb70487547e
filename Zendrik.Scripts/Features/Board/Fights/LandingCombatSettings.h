#pragma once

#include "Engine/Content/DataAsset.h"

namespace Zendrik::Game {

// Where the zombies of a fight come from and where they stop. Angles are degrees from the way that the tile faces.
struct LandingCombatSettings : Engine::DataAsset {
  float SpawnAngle = 50;  // the width of the fan from which they come
  float MinFirstZombieSpawnAngle = 3, MaxFirstZombieSpawnAngle = 10;
  float StandRadius = 2;
  float MinStandAngle = -55, MaxStandAngle = 55;

  using Self = LandingCombatSettings;
  static constexpr Framework::Members<&Self::SpawnAngle, &Self::MinFirstZombieSpawnAngle,
                                      &Self::MaxFirstZombieSpawnAngle, &Self::StandRadius, &Self::MinStandAngle,
                                      &Self::MaxStandAngle>
      DeclareFields;
};

}  // namespace Zendrik::Game
