#pragma once

#include "Orvane.Local.Network/SignIn/TokenStorage.h"

// How the player's sign-in is stored, so that they needn't sign in at each start.
namespace Zendrik::Game {

// The name under which the token is stored.
inline constexpr const char* AuthKey = "auth_key";

// Deletes the stored token and the stored id of the device.
void ClearSave(Network::FileSystemStorage& storage);

}  // namespace Zendrik::Game
