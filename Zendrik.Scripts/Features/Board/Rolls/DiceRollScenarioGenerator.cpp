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

ScenarioPtr DiceRollScenarioGenerator::ShowSteps(int steps, bool isHideDice) const {
  if (steps < 1) return nullptr;
  const Ref<PathSceneRoot> scene = _scene.Root();
  const auto sequence = std::make_shared<SequenceScenario>();
  if (!isHideDice) {
    sequence->Enqueue<ProcessableObjectScenario>(
        [scene, steps, isOnlyLeft = IsOnlyLeftDiceDrop(_user.GetCurrentTileId())]() -> IProcessableObject* {
          scene->DiceMono->Drop(steps - 1, scene->Character->LandingObjectTransform(), isOnlyLeft, false);
          return scene->DiceMono.Get();
        },
        true);
  }

  std::vector<TileViewPtr> targets;
  for (const Shared::TileAhead& tile : _user.CurrentPath().GraphData.GetTilesForwardWithDistance(steps)) {
    TileViewPtr view = tile.Distance == steps ? _views.TryGetTileView(tile.TileId) : nullptr;
    // On a fork whose way is chosen, the tiles of the other way count as passed.
    if (view && !view->IsPassed().Value()) targets.push_back(std::move(view));
  }
  sequence->Enqueue<ActionScenario>(
      [this, scene, steps, targets] {
        _selector.SelectTiles(targets);
        scene->HideDiceNumbers(steps);
      },
      true);
  return sequence;
}

bool DiceRollScenarioGenerator::IsOnlyLeftDiceDrop(int tileId) const {
  std::vector<int> tileIds;
  _user.CurrentPath().GraphData.FillTilesBetweenRecursively(tileId, std::nullopt, tileIds);
  return std::ranges::any_of(tileIds, [this](int id) {
    const TileViewPtr view = _views.TryGetTileView(id);
    return view && view->CanDropDiceOnRight();
  });
}

}  // namespace Zendrik::Game
