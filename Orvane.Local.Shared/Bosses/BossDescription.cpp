/*
 * Binds the configuration keys of a boss to its members, from the condition for meeting it to the
 * fight.
 */
#include "Orvane.Local.Shared/Bosses/BossDescription.h"

namespace Zendrik::Shared {

void BossDescription::DeclareFields(Fields<BossDescription> fields) {
  fields("requirement", &BossDescription::Requirement);
  fields("weight", &BossDescription::Weight);
  fields("grab_action", &BossDescription::GrabAction);
  fields("combat_reward", &BossDescription::CombatReward);
}

}  // namespace Zendrik::Shared
