#pragma once

#include <memory>

#include "Zendrik.Scripts/World/Scenarios/AwardScenarioGenerators.h"

namespace Zendrik::Game {

class PathSceneRoot;
class TileView;

// What all generators share while one award is turned into a scenario.
struct StepScenarioContext {
  const AwardScenarioGeneratorMap<StepScenarioContext>& Map;
  Shared::SharedAwardResult Whole;
  PathSceneRoot& Scene;
  // The one that the player's state stands on, which is where the step arrives.
  std::shared_ptr<TileView> CurrentTile;

  AwardScenario Generate(const Shared::IAwardResult* part) { return Map.Generate(part, *this); }
  // A part of the whole, for those who hold it longer.
  Shared::SharedAwardResult Share(const Shared::IAwardResult& part) const { return {Whole, &part}; }
};

using StepScenarioMap = AwardScenarioGeneratorMap<StepScenarioContext>;

}  // namespace Zendrik::Game
