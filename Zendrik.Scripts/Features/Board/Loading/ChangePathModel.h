#pragma once

namespace Zendrik::Game {

// Each location of the game has a path of its own. When the player moves to another path, the board is built again
// (ChangePathController).
struct ChangePathModel {
  // Set this to true before an action that starts another path. The game then leaves its present state before the board
  // is built again. If the player is on the board, this isn't necessary, because the game leaves the board in any case.
  bool ReloadState = false;
  // True from the moment in which the player's path changes until the old board is unloaded. Meanwhile, the old board
  // shows tiles on which the player no longer is, so nothing may happen there.
  bool IsBoardStale = false;
};

}  // namespace Zendrik::Game
