#pragma once

#include <string>

#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// A boss, such as "boss_butcher". It blocks the road, and the player has to beat it to reach the next stage.
struct BossDescription : Description {
  using Description::Description;

  // Bosses whose requirement isn't met only come if there are no others.
  RequirementPointer Requirement;
  AmountPointer Weight;
  // Gives the player the reward, whoever has won. The client carries it out when the boss screen closes.
  std::string GrabAction;
  NpcCombatReward CombatReward;  // the fight itself

  static void DeclareFields(Fields<BossDescription> fields);
};

}  // namespace Zendrik::Shared
