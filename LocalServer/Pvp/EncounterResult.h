#pragma once

#include "LocalServer/Players/UserRoom.h"

// The end of an encounter: the server writes the result into the player's state. The player's client makes the action
// "pvp", which pays the prize, and then shows the result.
namespace LocalServer {

// Also ends the encounter for the opponent if this is another player.
void EndEncounter(UserRoom& room, Player& player);
// Ends the encounter only for the player, who had closed the game. For the opponent, another player, it goes on, and
// the server plays the player who has left.
void LeaveEncounter(UserRoom& room, Player& player, Player& opponent);

}  // namespace LocalServer
