#pragma once

#include <string_view>

// Change the player's base, so that a test or a script doesn't have to build it first. The game is closed meanwhile.
namespace Zendrik::Game {

class SteppedGame;

// Finishes all buildings and weapons that come before this one, without paying. The player builds this one next.
void BuildUpTo(SteppedGame& game, std::string_view nextBuildingId);
// Lets others raid the player's chests: "0022" raids the first chest twice, and the third one twice.
void DamageChests(SteppedGame& game, std::string_view chests);

}  // namespace Zendrik::Game
