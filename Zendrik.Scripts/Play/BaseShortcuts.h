#pragma once

#include <string_view>

// For tests and tours. Both change the server's player between closing and opening the game.
namespace Zendrik::Game {

class SteppedGame;

// Finishes every building and weapon that comes before this one, for nothing, and moves on to its base.
void BuildUpTo(SteppedGame& game, std::string_view buildingId);
// "0022" is two raids on the first chest, and two on the third.
void DamageChests(SteppedGame& game, std::string_view chests);

}  // namespace Zendrik::Game
