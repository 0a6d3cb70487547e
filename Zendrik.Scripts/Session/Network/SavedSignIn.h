#pragma once

#include "Orvane.Local.Network/SignIn/TokenStorage.h"

// How the player's sign-in is stored, so that they needn't sign in at each start.
namespace Zendrik::Game {

// The name under which the token is stored. A token proves to the account service who the player is.
inline constexpr const char* AuthKey = "auth_key";

// Deletes all stored tokens.
void ClearSave(Network::FileSystemStorage& storage);

}  // namespace Zendrik::Game
