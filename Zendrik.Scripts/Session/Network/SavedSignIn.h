#pragma once

#include "Orvane.Local.Network/SignIn/TokenStorage.h"

// The player's sign-in as it is kept between runs.
namespace Zendrik::Game {

// The key of the token.
inline constexpr const char* AuthKey = "auth_key";

// Forgets every token on this device. A failure is logged only.
void ClearSave(Network::FileSystemStorage& storage);

}  // namespace Zendrik::Game
