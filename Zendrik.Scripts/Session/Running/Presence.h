#pragma once

#include <utility>

#include "Engine/Application/Application.h"

namespace Zendrik::Game {

// What comes by itself, and is told only once, waits until the player is here to see it. Ask this in each frame.
class Presence {
 public:
  // Returns false also in the frame in which the player comes back, because the game may be loaded anew at its end.
  bool IsHere() {
    const bool isHere = Engine::Application::Current().HasFocus();
    return std::exchange(_wasHere, isHere) && isHere;
  }

 private:
  bool _wasHere = true;
};

}  // namespace Zendrik::Game
