// Shows on the tiles ahead which number of the die leads there, and decides which numbers the die may show.

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/StepRewards.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Features/Board/Loading/ChangePathModel.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

// Shows on each tile ahead which number of the die leads there. The numbers are placed anew whenever the character has
// stopped on another tile.
class DiceIndexesUpdateController : public IStateActivatable<PathState>, public IStateTickable<PathState> {
 public:
  DiceIndexesUpdateController(Shared::IUser& user, PathSceneProvider& scene, PathViewManager& views,
                              ScenariosService& scenarios, ChangePathModel& pathChange, ClientData& clientData)
      : _user(user),
        _scene(scene),
        _views(views),
        _scenarios(scenarios),
        _pathChange(pathChange),
        _clientData(clientData),
        _steps(user.GetCounter("step")) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    Draw();
    co_return;
  }
  void StateDeactivate() override {}
  void StateTick() override {
    // A fight puts them away, also one that a card starts on the tile that they were drawn from.
    if (_clientData.IsInCombat.Value()) return _drawnFrom.reset();
    if (_steps.Amount() > 0 || _user.GetCurrentTileId() == _drawnFrom || _pathChange.IsBoardStale) return;
    if (!_scenarios.NeedWait() && !_scene.Root()->IsStepPlaying.Value()) Draw();
  }

 private:
  void Draw() {
    _drawnFrom = _user.GetCurrentTileId();
    _scene.Root()->UpdatePathDiceValues(_views, _user, *_drawnFrom);
  }

  Shared::IUser& _user;
  PathSceneProvider& _scene;
  PathViewManager& _views;
  ScenariosService& _scenarios;
  ChangePathModel& _pathChange;
  ClientData& _clientData;
  Shared::ICounterData& _steps;
  std::optional<int> _drawnFrom;
};

// In the tutorial, the die shows only some of its numbers. A tester who skips the tutorial gets all numbers back with
// the next step.
class DisableChangeDiceRollRangeController : public IStateActivatable<PathState> {
 public:
  explicit DisableChangeDiceRollRangeController(Shared::IUser& user) : _user(user) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    if (!StaticOptions::SkipOptions.SkipTutorial || StaticOptions::TestEnvironment) co_return;
    const Shared::ActionDescription& makeStep = _user.Metadata().Actions.Get("make_step");
    _defaultDiceRoll = &_user.Metadata().Actions.Get("set_default_dice_roll");
    const auto* const choice = Shared::TryGet<Shared::RequirementReward>(*makeStep.Reward);
    if (!choice || !Shared::Exists<Shared::TileStandReward>(*choice->TrueReward)) co_return;
    _stepMade = makeStep.OnMade.Listen(Framework::On<&DisableChangeDiceRollRangeController::OnStepMade>(this));
  }
  void StateDeactivate() override { _stepMade = {}; }

 private:
  void OnStepMade(const Shared::ActionDescription&, Shared::IUser&) { _defaultDiceRoll->Make(_user); }

  Shared::IUser& _user;
  const Shared::ActionDescription* _defaultDiceRoll = nullptr;
  Framework::Subscription _stepMade;
};

namespace {
const Services<DiceIndexesUpdateController, DisableChangeDiceRollRangeController> services;
}  // namespace

}  // namespace Zendrik::Game
