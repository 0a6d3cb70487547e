#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/World/Scenarios/AwardScenarioGenerators.h"

namespace Zendrik::Game {

struct PathSceneProvider;
class PathViewManager;
class TileSelector;

// Shows a roll: the die is thrown, and the tiles that it leads to are marked.
class DiceRollScenarioGenerator {
 public:
  DiceRollScenarioGenerator(Shared::IUser& user, PathViewManager& views, PathSceneProvider& scene,
                            TileSelector& selector);

  // Null where it gives no steps. The scenario doesn't refer to the result.
  ScenarioPtr Generate(const Shared::IAwardResult& awardResult, bool isHideDice) const;

 private:
  struct DiceRollScenarioContext {
    bool IsHideDice;
  };

  ScenarioPtr ShowSteps(int steps, bool isHideDice) const;
  bool IsOnlyLeftDiceDrop(int tileId) const;

  Shared::IUser& _user;
  PathViewManager& _views;
  PathSceneProvider& _scene;
  TileSelector& _selector;
  AwardScenarioGeneratorMap<DiceRollScenarioContext> _map;
};

}  // namespace Zendrik::Game
