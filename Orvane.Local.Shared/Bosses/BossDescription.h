#pragma once

#include <string>

#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

struct BossDescription : Description {
  using Description::Description;

  // For the draw of the next boss.
  RequirementPointer Requirement;
  AmountPointer Weight;
  std::string GrabAction;  // made when the player closes the boss screen, whoever has won
  NpcCombatReward CombatReward;

  static void DeclareFields(Fields<BossDescription> fields);
};

}  // namespace Zendrik::Shared
