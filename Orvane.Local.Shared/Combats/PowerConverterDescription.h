#pragma once

#include <cstdint>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// Turns a lead in power into bonuses for the stronger side. The rules use "pve_player", "pve_enemies" and "pvp".
struct PowerConverterDescription : Description {
  using Description::Description;

  struct Bonuses {
    double Damage;
    double Defence;
  };

  double DamageCoefficient = 0;
  double DamageCap = 0;
  double DefenceCoefficient = 0;
  double DefenceCap = 0;

  // A negative cap throws an ArgumentError, unless the side is the weaker one.
  Bonuses Convert(std::int64_t power, std::int64_t enemyPower) const;

  static void DeclareFields(Fields<PowerConverterDescription> fields);
};

}  // namespace Zendrik::Shared
