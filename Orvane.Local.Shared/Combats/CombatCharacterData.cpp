/*
 * Fills the records that describe a character at the start of a fight, from the player's stats and
 * counters or from an enemy's configuration, whose values are worked out for that player too.
 * SetPveData fills an existing record, while ByNpc creates one and then adds a bonus that depends
 * on the power of both sides. CombatProcessor only reads these records and counts lost health in
 * its results.
 */
#include "Orvane.Local.Shared/Combats/CombatCharacterData.h"

#include <cmath>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Combats/Npc.h"
#include "Orvane.Local.Shared/Combats/PowerConverterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

std::int64_t WeaponData::CalculateUserWeaponDamage(IUser& user) {
  return user.GetStat("damage").GetAmount();
}

// Cooldown and AttackDuration also decide how much a hit does, because the fight multiplies Damage
// by the time of both. With a Damage of 100, 30 and 20 ticks make 1 s, so a hit does 100 before
// spread, defence and AttackMultiplier.
void WeaponData::InitUserWeapon(IUser& user) {
  Cooldown.SetValue(user.GetCounter("weapon_cooldown").Amount());
  AttackDuration.SetValue(user.GetCounter("weapon_attack_duration").Amount());
  Damage.SetValue(CalculateUserWeaponDamage(user));
  // In spite of the "pvp" in its name, this counter is for all fights.
  AttackMultiplier.SetValue(static_cast<double>(user.GetCounter("pvp_attack_multiplier").Amount()));
  Range.SetValue(user.GetCounter("weapon_range").Amount());
}

void WeaponData::InitWeapon(const NPCWeapon& weapon, IUser& user) {
  Cooldown.SetValue(weapon.Cooldown->GetLong(user));
  AttackDuration.SetValue(weapon.AttackDuration->GetLong(user));
  Damage.SetValue(weapon.Damage->GetLong(user));
  AttackMultiplier.SetValue(1);  // enemies have no such value in the configuration
  Range.SetValue(weapon.Range->GetLong(user));
}

void WeaponData::Set(const WeaponData& weapon) {
  Cooldown.SetValue(weapon.Cooldown.Value());
  AttackDuration.SetValue(weapon.AttackDuration.Value());
  Damage.SetValue(weapon.Damage.Value());
  AttackMultiplier.SetValue(weapon.AttackMultiplier.Value());
  Range.SetValue(weapon.Range.Value());
}

std::int64_t CombatCharacterData::CalculateUserDamageReduction(IUser& user) {
  return user.GetCounter("damage_reduction_percentage").Amount();
}

void CombatCharacterData::SetPveData(IUser& user) {
  HealthMax.SetValue(user.GetStat("health").GetAmount());
  // Copies HealthMax, so it has to come after the line that sets it.
  ResetHealth();
  DamageReductionPercent.SetValue(CalculateUserDamageReduction(user));
  MoveSpeed.SetValue(0);  // the player waits for their enemies to come
  Weapon.InitUserWeapon(user);
  DamageSpreadPercent.SetValue(user.GetCounter("damage_spread_percent").Amount());
}

std::shared_ptr<CombatCharacterData> CombatCharacterData::ByNpc(const NPC& npc, IUser& user) {
  auto data = std::make_shared<CombatCharacterData>();
  data->Health.SetValue(npc.Health->GetLong(user));
  data->HealthMax.SetValue(npc.HealthMax->GetLong(user));
  data->DamageReductionPercent.SetValue(npc.DamageReductionPercent->GetLong(user));
  data->MoveSpeed.SetValue(npc.MoveSpeed->GetLong(user));
  data->Weapon.InitWeapon(npc.Weapon, user);
  data->DamageSpreadPercent.SetValue(npc.DamageSpreadPercent->GetLong(user));

  // An enemy with more power than the player gets a bonus.
  const PowerConverterDescription& converter = user.Metadata().PowerConverters.Get("pve_enemies");
  const std::int64_t enemyPower = npc.Power->GetLong(user);
  const std::int64_t playerPower = user.GetStat("power").GetAmount();
  const auto [damageBonus, defenceBonus] = converter.Convert(enemyPower, playerPower);
  // Has to follow InitWeapon, which sets AttackMultiplier to 1 and would wipe out the bonus.
  data->ApplyMultipliers(damageBonus, defenceBonus);
  return data;
}

// Both values are added to what is there, so a second call adds to the first, and 0 changes
// nothing. A reduction of 15 and a defenceMultiplier of 0.1 give 25.
void CombatCharacterData::ApplyMultipliers(double damageMultiplier, double defenceMultiplier) {
  Weapon.AttackMultiplier.SetValue(Weapon.AttackMultiplier.Value() + damageMultiplier);
  const std::int64_t percent = Framework::ToInteger(std::nearbyint(defenceMultiplier * 100));  // rounds 2.5 to 2
  DamageReductionPercent.SetValue(DamageReductionPercent.Value() + percent);
}

void CombatCharacterData::Set(const CombatCharacterData& character) {
  // Copied separately from the maximum, so a character that begins with less than full health
  // keeps that.
  Health.SetValue(character.Health.Value());
  HealthMax.SetValue(character.HealthMax.Value());
  DamageReductionPercent.SetValue(character.DamageReductionPercent.Value());
  MoveSpeed.SetValue(character.MoveSpeed.Value());
  Weapon.Set(character.Weapon);
}

}  // namespace Zendrik::Shared
