#include "Zendrik.Scripts/Features/Board/Rolls/DiceRollScenarioGenerator.h"

#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Pvp/PvpRewards.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Dice/DiceMono.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileSelector.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {
const Services<DiceRollScenarioGenerator> services;
}  // namespace

DiceRollScenarioGenerator::DiceRollScenarioGenerator(Shared::IUser& user, PathViewManager& views,
                                                     PathSceneProvider& scene, TileSelector& selector)
    : _user(user), _views(views), _scene(scene), _selector(selector) {
  // Generate calls this function for each reward of a roll that changes a counter. Only "step" is shown here: the
  // number of steps that the player may go.
  using namespace Shared;
  _map.Register<CounterReward::Result::Long, CounterReward::Result::Double, CounterSetReward::Result::Long,
                CounterSetReward::Result::Double, RollDiceToPvpReward::Result::Long>(
      [this](const ICounterAwardResult& result, DiceRollScenarioContext& context) -> AwardScenario {
        if (result.Counter.Id() != "step") return {};
        return {ShowSteps(static_cast<int>(result.GetLongValueNew()), context.IsHideDice)};
      });
}

ScenarioPtr DiceRollScenarioGenerator::Generate(const Shared::IAwardResult& awardResult, bool isHideDice) const {
  DiceRollScenarioContext context{isHideDice};
  return _map.Generate(&awardResult, context).Scenario;
}

// With `isHideDice`, the die isn't thrown, because the player continues an earlier roll.
ScenarioPtr DiceRollScenarioGenerator::ShowSteps(int steps, bool isHideDice) const {
  if (steps < 1) return nullptr;
  const Ref<PathSceneRoot> scene = _scene.Root();
  const auto sequence = std::make_shared<SequenceScenario>();
  if (!isHideDice) sequence->Enqueue(ThrowDie(steps));
  sequence->Enqueue<ActionScenario>(
      [this, scene, steps, targets = FindTargets(steps)] {
        _selector.SelectTiles(targets);
        scene->HideDiceNumbers(/*diceNumberExclude=*/steps);  // only the number that was rolled stays on its tile
      },
      /*needWait=*/true);
  return sequence;
}

ScenarioPtr DiceRollScenarioGenerator::ThrowDie(int number) const {
  // The die falls to a random side of the character, unless a tile ahead only lets it fall to the left.
  const bool mustLandLeft = IsOnlyLeftDiceDrop(_user.GetCurrentTileId());

  // The scenario calls this function, and then waits for the die that it returns.
  const Ref<PathSceneRoot> scene = _scene.Root();
  const auto throwDie = [scene, number, mustLandLeft]() -> IProcessableObject* {
    const int side = number - 1;  // the sides of the die are counted from 0
    scene->DiceMono->Drop(side, scene->Character->LandingObjectTransform(), mustLandLeft, /*immediately=*/false);
    return scene->DiceMono.Get();
  };
  return std::make_shared<ProcessableObjectScenario>(throwDie, /*needWait=*/true);
}

// Returns the tiles that are this many steps away. If a fork lies before them, there is one on each way.
std::vector<TileViewPtr> DiceRollScenarioGenerator::FindTargets(int steps) const {
  std::vector<TileViewPtr> targets;
  for (const Shared::TileAhead& tile : _user.CurrentPath().GraphData.GetTilesForwardWithDistance(steps)) {
    if (tile.Distance != steps) continue;  // the list also contains all tiles that are nearer
    TileViewPtr view = _views.TryGetTileView(tile.TileId);
    // If the player stands at a fork and has chosen a way, the tiles of the other way count as passed.
    if (view && !view->IsPassed().Value()) targets.push_back(std::move(view));
  }
  return targets;
}

bool DiceRollScenarioGenerator::IsOnlyLeftDiceDrop(int tileId) const {
  // Any tile ahead can demand that the die falls to the left, not only those that the roll can reach.
  std::vector<int> tilesAhead;
  _user.CurrentPath().GraphData.FillTilesBetweenRecursively(tileId, std::nullopt, tilesAhead);
  const auto demandsLeft = [this](int id) {
    const TileViewPtr view = _views.TryGetTileView(id);
    return view && view->CanDropDiceOnRight();  // this setting means the opposite of its name
  };
  return std::ranges::any_of(tilesAhead, demandsLeft);
}

}  // namespace Zendrik::Game
