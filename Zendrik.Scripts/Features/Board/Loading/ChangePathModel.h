#pragma once

namespace Zendrik::Game {

// A service of the session.
struct ChangePathModel {
  // Set before the action that starts another path: the board is left before it is built anew.
  bool ReloadState = false;
};

}  // namespace Zendrik::Game
