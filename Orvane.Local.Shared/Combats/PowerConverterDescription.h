#pragma once

#include <cstdint>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// Gives a bonus in a fight to whoever has more power. "pve_player" is for players who fight enemies on the board,
// "pve_enemies" for those enemies, and "pvp" for players who fight each other.
struct PowerConverterDescription : Description {
  using Description::Description;

  // A bonus of 0.1 means 10 % more damage, or 10 % more defence.
  struct Bonuses {
    double Damage;
    double Defence;
  };

  double DamageCoefficient = 0;
  double DamageCap = 0;  // the greatest possible bonus
  double DefenceCoefficient = 0;
  double DefenceCap = 0;

  // Both bonuses are 0 if the enemy has more power.
  Bonuses Convert(std::int64_t power, std::int64_t enemyPower) const;

  static void DeclareFields(Fields<PowerConverterDescription> fields);
};

}  // namespace Zendrik::Shared
