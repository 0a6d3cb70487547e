#pragma once

#include <string_view>

// Changes the player's base, so that a test or a script doesn't have to build it first. The functions below close the
// game, change the player's state on the server, and open the game again.
namespace Zendrik::Game {

class SteppedGame;

// Finishes all buildings and weapons that come before this building, without paying. If the building belongs to a later
// base, the player moves there.
void BuildUpTo(SteppedGame& game, std::string_view buildingId);
// Lets others raid the player's chests. Each digit is a raid on the chest with this number, counted from 0: "0022"
// raids the first chest twice, and the third one twice.
void DamageChests(SteppedGame& game, std::string_view chests);

}  // namespace Zendrik::Game
