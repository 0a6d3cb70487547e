#pragma once

#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Zendrik::Game {

// Opens the chance card when the player stops on its tile. The board only knows this interface, because the chance
// cards are a feature of their own that uses the board.
class IChanceCardEntry {
 public:
  virtual ~IChanceCardEntry() = default;
  // Returns a scenario that opens the card, and ends when the player has left the card.
  virtual ScenarioPtr CreateEnterScenario() = 0;
};

}  // namespace Zendrik::Game
