#include "Orvane.Local.Shared/Combats/PowerConverterDescription.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Shared {

// Returns how much stronger a character gets by having more power than its enemy.
PowerConverterDescription::Bonuses PowerConverterDescription::Convert(std::int64_t power,
                                                                      std::int64_t enemyPower) const {
  const std::int64_t lead = power - enemyPower;
  if (lead < 0) return {.Damage = 0, .Defence = 0};

  // An exponent below 1 makes each further point of power bring a little less than the one before.
  const double effectiveLead = std::pow(static_cast<double>(lead), 0.8);
  const auto bonusOf = [&](double coefficient, double cap) {
    if (cap < 0) throw Framework::ArgumentError(fmt::format("Power converter '{}' has the negative cap {}", Id(), cap));
    return std::clamp(effectiveLead * coefficient / 100, 0.0, cap);
  };
  return {.Damage = bonusOf(DamageCoefficient, DamageCap), .Defence = bonusOf(DefenceCoefficient, DefenceCap)};
}

void PowerConverterDescription::DeclareFields(Fields<PowerConverterDescription> fields) {
  fields("damage_coef", &PowerConverterDescription::DamageCoefficient, 0);
  fields("damage_cap", &PowerConverterDescription::DamageCap, 0);
  fields("defence_coef", &PowerConverterDescription::DefenceCoefficient, 0);
  fields("defence_cap", &PowerConverterDescription::DefenceCap, 0);
}

}  // namespace Zendrik::Shared
