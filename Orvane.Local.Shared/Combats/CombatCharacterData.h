#pragma once

#include <cstdint>
#include <memory>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

// The values that one character fights with. Times are in ticks.
namespace Zendrik::Shared {

struct NPC;
struct NPCWeapon;

struct WeaponData : CompositeData {
  LongData Cooldown{*this, "cooldown", 0, MaxLong};
  LongData AttackDuration{*this, "attack_duration", 0, MaxLong};
  LongData Damage{*this, "damage", 0, MaxLong};  // in fifty ticks, however many hits that takes
  DoubleData AttackMultiplier{*this, "attack_multiplier", 1.0};
  LongData Range{*this, "range", 0, MaxLong};

  static std::int64_t CalculateUserWeaponDamage(IUser& user);
  void InitUserWeapon(IUser& user);
  void InitWeapon(const NPCWeapon& weapon, IUser& user);
  void Set(const WeaponData& weapon);
};

// What a fighter does once, before its first attack.
enum class PreparationType { None, PrepareWeapon, Greet };

struct CombatCharacterData : CompositeData {
  LongData Health{*this, "health", 0, MaxLong};  // when the combat begins
  LongData HealthMax{*this, "health_max", 0, MaxLong};
  LongData DamageReductionPercent{*this, "damage_reduction", 0, 100};
  LongData MoveSpeed{*this, "move_speed", 0, MaxLong};
  Child<WeaponData> Weapon{*this, "weapon"};
  LongData DamageSpreadPercent{*this, "damage_spread", 0, MaxLong};
  IntData PreparationTypeData{*this, "preparation_type", 0, 2};

  Shared::PreparationType PreparationType() const { return Shared::PreparationType(PreparationTypeData.Value()); }
  void SetPreparationType(Shared::PreparationType type) { PreparationTypeData.SetValue(static_cast<int>(type)); }

  static std::int64_t CalculateUserDamageReduction(IUser& user);
  // The player, who stands still.
  void SetPveData(IUser& user);
  // An enemy, with the bonuses that its power gives it over the player.
  static std::shared_ptr<CombatCharacterData> ByNpc(const NPC& npc, IUser& user);

  // Adds a power converter's bonuses, without clamping.
  void ApplyMultipliers(double damageMultiplier, double defenceMultiplier);
  void ResetHealth() { Health.SetValue(HealthMax.Value()); }
  // Leaves the damage spread and the preparation as they are.
  void Set(const CombatCharacterData& character);
};

}  // namespace Zendrik::Shared
