#pragma once

#include "Engine/Application/Application.h"

namespace Zendrik::Game {

// What the game tells by itself, and only once, waits until this is true. While the player uses another window, they
// wouldn't see it. When they come back after more than a minute, the game is loaded anew, and all its screens are gone.
inline bool IsPlayerHere() {
  return Engine::Application::Current().HasFocus();
}

}  // namespace Zendrik::Game
