#pragma once

#include <string>

namespace Zendrik::Game {

// What a game that does not go on may be waiting for: its state, the screens that are open, the popups that wait, and
// the command that a story is at. For whoever has to find out why; it may be asked at any time.
std::string WhatHolds();

}  // namespace Zendrik::Game
