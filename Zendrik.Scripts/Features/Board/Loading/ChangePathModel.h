#pragma once

namespace Zendrik::Game {

// A service of the session.
struct ChangePathModel {
  // Set before the action that starts another path: the board is left before it is built anew.
  bool ReloadState = false;
  // From the change of the path until the old board has gone. That board no longer shows the player's tiles, so it
  // stands still.
  bool IsBoardStale = false;
};

}  // namespace Zendrik::Game
