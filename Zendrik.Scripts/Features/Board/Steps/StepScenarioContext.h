#pragma once

#include <memory>

#include "Zendrik.Scripts/World/Scenarios/AwardScenarioGenerators.h"

namespace Zendrik::Game {

class PathSceneRoot;
class TileView;

// A step can award several things at once. Several generators, such as those for fights and for chests, together make
// the scenario that shows all of them. Each of these generators gets this context.
struct StepScenarioContext {
  const AwardScenarioGeneratorMap<StepScenarioContext>& Map;
  Shared::SharedAwardResult Whole;  // everything that the step has awarded
  PathSceneRoot& Scene;
  // The tile on which the step ends. The player's state is already there, but the character on the screen isn't.
  std::shared_ptr<TileView> CurrentTile;

  // Returns the scenario for a part of the award, so that a generator can include it in its own scenario.
  AwardScenario Generate(const Shared::IAwardResult* part) { return Map.Generate(part, *this); }
  // Returns a part of the award in a form that a scenario can keep. It stays valid after the context is destroyed.
  Shared::SharedAwardResult Share(const Shared::IAwardResult& part) const { return {Whole, &part}; }
};

using StepScenarioMap = AwardScenarioGeneratorMap<StepScenarioContext>;

}  // namespace Zendrik::Game
