#pragma once

namespace Zendrik::Game {

// Takes the player from a finished base to the next one. The map implements this.
class IFlightToNextBase {
 public:
  virtual ~IFlightToNextBase() = default;
  virtual void Begin() = 0;
};

}  // namespace Zendrik::Game
