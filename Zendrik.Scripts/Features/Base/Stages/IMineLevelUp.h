#pragma once

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Game {

// What a finished stage asks of the mine, which rises with it.
class IMineLevelUp {
 public:
  virtual ~IMineLevelUp() = default;
  // Tells of the level that it has, until the player has seen it.
  virtual Framework::Awaiter<> ShowLevel() = 0;
};

}  // namespace Zendrik::Game
