#pragma once

#include <memory>

#include "Zendrik.Scripts/World/Scenarios/AwardScenarioGenerators.h"

namespace Zendrik::Game {

class PathSceneRoot;
class TileView;

// What a generator needs to show a part of a step. A step can award several things at once, such as a fight and a
// chest. Each kind of award has its own generator, and all of them get this context.
struct StepScenarioContext {
  const AwardScenarioGeneratorMap<StepScenarioContext>& Map;
  Shared::SharedAwardResult Whole;  // everything that the step has awarded
  PathSceneRoot& Scene;
  // The tile on which the step ends. In the player's state, the player is on this tile already, but the character on
  // the screen hasn't arrived yet.
  std::shared_ptr<TileView> CurrentTile;

  // Returns a scenario that shows one part of the award.
  AwardScenario Generate(const Shared::IAwardResult* part) { return Map.Generate(part, *this); }
  // The pointer keeps the whole award alive, so a scenario can use it when this context has been destroyed.
  Shared::SharedAwardResult Share(const Shared::IAwardResult& part) const { return {Whole, &part}; }
};

using StepScenarioMap = AwardScenarioGeneratorMap<StepScenarioContext>;

}  // namespace Zendrik::Game
