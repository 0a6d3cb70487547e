/*
 * Binds the values of an enemy and its weapon to their names in the configuration, without
 * defaults. The order counts as well, because a configuration may list the values without names,
 * as the tests do.
 */
#include "Orvane.Local.Shared/Combats/Npc.h"

namespace Zendrik::Shared {

void NPCWeapon::DeclareFields(Fields<NPCWeapon> fields) {
  fields("cooldown", &NPCWeapon::Cooldown);
  fields("attack_duration", &NPCWeapon::AttackDuration);
  fields("damage", &NPCWeapon::Damage);
  fields("range", &NPCWeapon::Range);
}

void NPC::DeclareFields(Fields<NPC> fields) {
  fields("id", &NPC::Id);
  fields("health", &NPC::Health);
  fields("health_max", &NPC::HealthMax);
  fields("move_speed", &NPC::MoveSpeed);
  fields("damage_reduction_percentage", &NPC::DamageReductionPercent);
  fields("weapon", &NPC::Weapon);
  fields("damage_spread", &NPC::DamageSpreadPercent);
  fields("power", &NPC::Power);
}

}  // namespace Zendrik::Shared
