#pragma once

#include <string>

#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// A boss, such as "boss_butcher". It blocks the road, and the player has to beat it to go on.
struct BossDescription : Description {
  using Description::Description;

  // When a boss is drawn at random, those whose requirement isn't met only come if there are no others. A boss with
  // twice the weight is twice as likely.
  RequirementPointer Requirement;
  AmountPointer Weight;
  // The action that gives the player the reward for the fight, whoever has won. The client carries it out when the boss
  // screen closes.
  std::string GrabAction;
  NpcCombatReward CombatReward;  // the fight itself

  static void DeclareFields(Fields<BossDescription> fields);
};

}  // namespace Zendrik::Shared
