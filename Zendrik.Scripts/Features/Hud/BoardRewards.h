#pragma once

#include <functional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Shared {
struct IAwardResult;
}

namespace Zendrik::Game {

class IHudBoard;

// Tells of each reward as it reaches the character on the board, whichever board is loaded, for as long as it lives.
class BoardRewards {
 public:
  BoardRewards(IHudBoard& board, std::function<void(const Shared::IAwardResult&)> onReward);

 private:
  Bindings _scene, _character;
};

}  // namespace Zendrik::Game
