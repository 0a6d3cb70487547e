#pragma once

#include <string>

namespace Zendrik::Game {

// Describes what the game is doing and may be waiting for: its state, the open screens, the waiting popups, and the
// step of a lesson. This helps to find out why a game doesn't go on. It can be called at any time.
std::string WhatHolds();

}  // namespace Zendrik::Game
