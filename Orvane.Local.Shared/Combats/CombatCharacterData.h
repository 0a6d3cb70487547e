#pragma once

#include <cstdint>
#include <memory>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

// What characters bring into a fight: their health, speed and weapon. Times are in ticks of 1/50 s.
namespace Zendrik::Shared {

struct NPC;
struct NPCWeapon;

struct WeaponData : CompositeData {
  LongData Cooldown{*this, "cooldown", 0, MaxLong};               // from a hit to the beginning of the next attack
  LongData AttackDuration{*this, "attack_duration", 0, MaxLong};  // from the beginning of an attack to its hit
  LongData Damage{*this, "damage", 0, MaxLong};  // per second; the slower the weapon, the more each hit does
  DoubleData AttackMultiplier{*this, "attack_multiplier", 1.0};
  LongData Range{*this, "range", 0, MaxLong};

  static std::int64_t CalculateUserWeaponDamage(IUser& user);
  void InitUserWeapon(IUser& user);
  void InitWeapon(const NPCWeapon& weapon, IUser& user);
  void Set(const WeaponData& weapon);
};

// What a character does before its first attack.
enum class PreparationType { None, PrepareWeapon, Greet };

// The fight itself doesn't change these values.
struct CombatCharacterData : CompositeData {
  LongData Health{*this, "health", 0, MaxLong};  // at the beginning of the fight
  LongData HealthMax{*this, "health_max", 0, MaxLong};
  LongData DamageReductionPercent{*this, "damage_reduction", 0, 100};
  LongData MoveSpeed{*this, "move_speed", 0, MaxLong};  // the distance per tick
  Child<WeaponData> Weapon{*this, "weapon"};
  LongData DamageSpreadPercent{*this, "damage_spread", 0, MaxLong};  // with 25, a hit does 76 to 125 % of its damage
  IntData PreparationTypeData{*this, "preparation_type", 0, 2};

  Shared::PreparationType PreparationType() const { return Shared::PreparationType(PreparationTypeData.Value()); }
  void SetPreparationType(Shared::PreparationType type) { PreparationTypeData.SetValue(static_cast<int>(type)); }

  static std::int64_t CalculateUserDamageReduction(IUser& user);
  // Fills this record with the player's own values.
  void SetPveData(IUser& user);
  static std::shared_ptr<CombatCharacterData> ByNpc(const NPC& npc, IUser& user);

  // With 0.2 and 0.1, the character does 20 % more damage and suffers 10 % less.
  void ApplyMultipliers(double damageMultiplier, double defenceMultiplier);
  void ResetHealth() { Health.SetValue(HealthMax.Value()); }
  // Copies everything except DamageSpreadPercent and PreparationTypeData.
  void Set(const CombatCharacterData& character);
};

}  // namespace Zendrik::Shared
