#pragma once

#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// WeaponData explains the values.
struct NPCWeapon {
  AmountPointer Cooldown;
  AmountPointer AttackDuration;
  AmountPointer Damage;
  AmountPointer Range;

  static void DeclareFields(Fields<NPCWeapon> fields);
};

// An enemy in a fight on the board, such as a zombie. CombatCharacterData explains the values.
struct NPC {
  std::string Id;  // the kind of enemy, which decides how the client shows it
  AmountPointer Health;
  AmountPointer HealthMax;
  AmountPointer MoveSpeed;
  AmountPointer DamageReductionPercent;
  NPCWeapon Weapon;
  AmountPointer DamageSpreadPercent;
  AmountPointer Power;

  static void DeclareFields(Fields<NPC> fields);
};

}  // namespace Zendrik::Shared
