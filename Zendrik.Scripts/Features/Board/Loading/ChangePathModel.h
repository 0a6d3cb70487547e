#pragma once

namespace Zendrik::Game {

// When the player moves to another path, the board is built again (ChangePathController).
struct ChangePathModel {
  // Set this to true before an action that moves the player to another path, if they must leave the present place at
  // once. Otherwise, a player who is in the base, for example, stays there until the new board is ready.
  bool ReloadState = false;
  // True from the moment in which the player's path changes until the old board is unloaded. Meanwhile, the old board
  // shows tiles on which the player no longer is, so nothing may happen there.
  bool IsBoardStale = false;
};

}  // namespace Zendrik::Game
