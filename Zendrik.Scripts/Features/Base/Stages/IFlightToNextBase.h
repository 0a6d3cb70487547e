#pragma once

namespace Zendrik::Game {

// What a finished base asks of the global map.
class IFlightToNextBase {
 public:
  virtual ~IFlightToNextBase() = default;
  // Leaves the base, shows the way over the map and opens the next one.
  virtual void Begin() = 0;
};

}  // namespace Zendrik::Game
