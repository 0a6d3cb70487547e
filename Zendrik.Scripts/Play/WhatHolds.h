#pragma once

#include <string>

namespace Zendrik::Game {

// Describes what the game is doing and may be waiting for. This helps to find out why it doesn't go on.
std::string WhatHolds();

}  // namespace Zendrik::Game
