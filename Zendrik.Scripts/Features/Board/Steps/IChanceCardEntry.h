#pragma once

#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Zendrik::Game {

// What the board asks of the chance cards when the player stands on one.
class IChanceCardEntry {
 public:
  virtual ~IChanceCardEntry() = default;
  // It lasts until the card has been left.
  virtual ScenarioPtr CreateEnterScenario() = 0;
};

}  // namespace Zendrik::Game
