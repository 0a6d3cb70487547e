#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Zendrik::Game {

// Shows on the board what a step or a chance card has awarded. A service of the board's scope.
class IStepScenarioGenerator {
 public:
  virtual ~IStepScenarioGenerator() = default;
  // Never null. What it shows keeps the result for as long as it needs it.
  virtual ScenarioPtr Generate(Shared::SharedAwardResult awardResult) = 0;
};

}  // namespace Zendrik::Game
