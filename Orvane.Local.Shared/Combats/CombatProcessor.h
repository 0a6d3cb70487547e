#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Combats/CombatResult.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

// Calculates a whole fight in advance, which the client then shows. Two teams stand on one line. Tick by tick (1/50 s),
// their members appear, get ready, walk up to their enemies and attack them, until one team is dead.
//
// Client and server must get the same result. So even the order in which the characters have their turns is part of the
// rules, because each hit draws a random number.
namespace Zendrik::Shared {

struct CharacterPlacement {
  std::shared_ptr<const CombatCharacterData> CharacterData;
  std::int64_t Position = 0;
  std::int64_t SpawnTick = 0;
};

struct CombatConfiguration {
  std::string CombatRewardId;  // names the fight in error messages
  std::vector<CharacterPlacement> AllyTeam;
  std::vector<CharacterPlacement> EnemyTeam;
  RandomData* Random;  // one of the player's random streams; each hit draws from it how much damage it does
};

namespace CombatProcessor {

// More than an hour. Calculate throws an InvalidOperationError if nobody has won by then.
inline constexpr std::int64_t MaxTicks = 200'000;

CombatResult Calculate(const CombatConfiguration& configuration);

}  // namespace CombatProcessor
}  // namespace Zendrik::Shared
