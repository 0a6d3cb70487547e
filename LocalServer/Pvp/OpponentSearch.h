#pragma once

#include "LocalServer/Players/UserRoom.h"

// The first stage of an encounter: the server looks for an opponent.
namespace LocalServer {

void BeginSearch(const UserRoom& room, Player& player);
// When the player has an opponent, the next stage begins.
void ContinueSearch(UserRoom& room, Player& player);
// Ends the search at once: makes a rival the player's opponent.
void MeetRival(const UserRoom& room, Player& player);

}  // namespace LocalServer
