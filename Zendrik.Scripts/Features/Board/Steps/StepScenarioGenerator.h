#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Zendrik::Game {

// Turns what a step or a chance card has awarded into a scenario that shows it on the board.
class IStepScenarioGenerator {
 public:
  virtual ~IStepScenarioGenerator() = default;
  // Never returns null.
  virtual ScenarioPtr Generate(Shared::SharedAwardResult awardResult) = 0;
};

}  // namespace Zendrik::Game
