#include "Orvane.Local.Shared/Combats/PowerConverterDescription.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Shared {

PowerConverterDescription::Bonuses PowerConverterDescription::Convert(std::int64_t power,
                                                                      std::int64_t enemyPower) const {
  const std::int64_t lead = power - enemyPower;
  if (lead < 0) return {0, 0};
  const double curved = std::pow(static_cast<double>(lead), 0.8);
  const auto bonus = [&](double coefficient, double cap) {
    if (cap < 0) throw Framework::ArgumentError(fmt::format("Power converter '{}' has the negative cap {}", Id(), cap));
    return std::clamp(curved * coefficient / 100, 0.0, cap);
  };
  return {bonus(DamageCoefficient, DamageCap), bonus(DefenceCoefficient, DefenceCap)};
}

void PowerConverterDescription::DeclareFields(Fields<PowerConverterDescription> fields) {
  fields("damage_coef", &PowerConverterDescription::DamageCoefficient, 0);
  fields("damage_cap", &PowerConverterDescription::DamageCap, 0);
  fields("defence_coef", &PowerConverterDescription::DefenceCoefficient, 0);
  fields("defence_cap", &PowerConverterDescription::DefenceCap, 0);
}

}  // namespace Zendrik::Shared
