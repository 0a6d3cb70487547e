#pragma once

#include <functional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Shared {
struct IAwardResult;
}

namespace Zendrik::Game {

class IHudBoard;

// Calls `onReward` whenever a reward reaches the player's character on the board. This object may be created before a
// board is loaded, and goes on when the player changes to another board.
class BoardRewards {
 public:
  BoardRewards(IHudBoard& board, std::function<void(const Shared::IAwardResult&)> onReward);

 private:
  Bindings _scene, _character;  // the character is another one on each board
};

}  // namespace Zendrik::Game
