#pragma once

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Game {

// Tells the player about a new level of the mine, which rises as they finish stages of their bases.
class IMineLevelUp {
 public:
  virtual ~IMineLevelUp() = default;
  // Shows the mine's present level, and waits until the player has seen it.
  virtual Framework::Awaiter<> ShowLevel() = 0;
};

}  // namespace Zendrik::Game
