#pragma once

#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

struct NPCWeapon {
  AmountPointer Cooldown;
  AmountPointer AttackDuration;
  AmountPointer Damage;
  AmountPointer Range;

  static void DeclareFields(Fields<NPCWeapon> fields);
};

// An enemy on the board.
struct NPC {
  std::string Id;  // its kind, by which the client picks its look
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
