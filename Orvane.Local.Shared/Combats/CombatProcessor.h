#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Combats/CombatResult.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

// A whole combat at once: two teams on one line spawn, prepare, close in and hit, tick by tick, until one has nobody
// left. Client and server must come to the same events, so every order in here is part of the rules.
namespace Zendrik::Shared {

struct CharacterPlacement {
  std::shared_ptr<const CombatCharacterData> CharacterData;
  std::int64_t Position = 0;
  std::int64_t SpawnTick = 0;
};

struct CombatConfiguration {
  std::string CombatRewardId;
  std::vector<CharacterPlacement> AllyTeam;
  std::vector<CharacterPlacement> EnemyTeam;
  RandomData* Random;  // the player's; every hit draws its spread from it
};

namespace CombatProcessor {

// More than an hour of fighting. A combat that nobody has won by then throws an InvalidOperationError.
inline constexpr std::int64_t MaxTicks = 200'000;

CombatResult Calculate(const CombatConfiguration& configuration);

}  // namespace CombatProcessor
}  // namespace Zendrik::Shared
