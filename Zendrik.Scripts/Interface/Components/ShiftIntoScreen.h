#pragma once

#include "Engine/Interface/Rectangle.h"

namespace Zendrik::Game {

// Returns how far a tooltip or a bubble has to be moved to the right, so that the left or right edge of the screen
// doesn't cut it off. If the result is negative, it has to be moved to the left.
float ShiftIntoScreen(const Engine::Rectangle& bubble);

}  // namespace Zendrik::Game
