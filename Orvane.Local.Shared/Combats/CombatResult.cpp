/*
 * Turns combat events into text and tells from the health that was lost who is dead and whether
 * the allies have survived.
 */
#include "Orvane.Local.Shared/Combats/CombatResult.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Local.Shared/Combats/CombatCharacterData.h"

namespace Zendrik::Shared {

std::string CombatEvent::ToString() const {
  // The names are in the same order as the types in `What`.
  static constexpr const char* Names[] = {"Spawn", "PrepareWeapon", "Greet", "Move", "Attack", "DealDamage", "Died"};

  // Each text below begins with a comma, so that it can directly follow the tick.
  std::string fields;  // stays empty for events without details
  if (const auto* move = As<Move>()) {
    fields = fmt::format(", DistanceReached = {}, Duration = {}", move->DistanceReached, move->Duration);
  } else if (const auto* attack = As<Attack>()) {
    fields = fmt::format(", TargetIndex = {}", attack->TargetIndex);
  } else if (const auto* hit = As<DealDamage>()) {
    fields = fmt::format(", TargetIndex = {}, HealthWas = {}, HealthNew = {}", hit->TargetIndex, hit->HealthWas,
                         hit->HealthNew);
  } else if (const auto* died = As<Died>()) {
    fields = fmt::format(", KillerIndex = {}", died->KillerIndex);
  }
  return fmt::format("{} {{ Tick = {}{} }}", Names[What.index()], Tick, fields);
}

bool CharacterResult::IsDied() const {
  // With 10 health a character is dead once it has lost 10, and with 0 health it is dead without a
  // hit.
  return CharacterData->Health.Value() - LostHealth < 1;
}

bool CombatResult::AlliesSurvived() const {
  // True for an empty team too, because none_of finds nobody who has died.
  return std::ranges::none_of(AllyCharacterResults, &CharacterResult::IsDied);
}

}  // namespace Zendrik::Shared
