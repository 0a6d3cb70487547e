#pragma once

#include <memory>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/World/Scenarios/AwardScenarioGenerators.h"

namespace Zendrik::Game {

struct PathSceneProvider;
class PathViewManager;
class TileSelector;
class TileView;

// Generates the scenario that shows a roll: the die is thrown, and the tiles to which the roll leads are marked.
class DiceRollScenarioGenerator {
 public:
  DiceRollScenarioGenerator(Shared::IUser& user, PathViewManager& views, PathSceneProvider& scene,
                            TileSelector& selector);

  // With `isHideDice`, the die isn't thrown, and the tiles are only marked. Returns null if the roll gives no steps.
  ScenarioPtr Generate(const Shared::IAwardResult& awardResult, bool isHideDice) const;

 private:
  struct DiceRollScenarioContext {
    bool IsHideDice;
  };

  ScenarioPtr ShowSteps(int steps, bool isHideDice) const;
  ScenarioPtr ThrowDie(int number) const;
  std::vector<std::shared_ptr<TileView>> FindTargets(int steps) const;
  bool IsOnlyLeftDiceDrop(int tileId) const;

  Shared::IUser& _user;
  PathViewManager& _views;
  PathSceneProvider& _scene;
  TileSelector& _selector;
  AwardScenarioGeneratorMap<DiceRollScenarioContext> _map;
};

}  // namespace Zendrik::Game
