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

// Shows on each tile ahead which number of the die leads there.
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
    ShowNumbers();
    co_return;
  }
  void StateDeactivate() override {}

  void StateTick() override {
    // A fight hides the dice numbers on the tiles ahead. They have to be shown again afterwards, even if the character
    // is still on the same tile.
    if (_clientData.IsInCombat.Value()) {
      _tileOfNumbers.reset();
      return;
    }
    const bool areNumbersShown = _tileOfNumbers == _user.GetCurrentTileId();
    if (areNumbersShown || _pathChange.IsBoardStale) return;

    const bool isBoardBusy = _steps.Amount() > 0 || _scenarios.NeedWait() || _scene.Root()->IsStepPlaying.Value();
    if (!isBoardBusy) ShowNumbers();
  }

 private:
  void ShowNumbers() {
    _tileOfNumbers = _user.GetCurrentTileId();
    _scene.Root()->UpdatePathDiceValues(_views, _user, *_tileOfNumbers);
  }

  Shared::IUser& _user;
  PathSceneProvider& _scene;
  PathViewManager& _views;
  ScenariosService& _scenarios;
  ChangePathModel& _pathChange;
  ClientData& _clientData;
  Shared::ICounterData& _steps;
  std::optional<int> _tileOfNumbers;  // the character's tile when the numbers were shown; empty if they are hidden
};

// If a tester skips the tutorial, makes sure that the die has all its numbers.
class DisableChangeDiceRollRangeController : public IStateActivatable<PathState> {
 public:
  explicit DisableChangeDiceRollRangeController(Shared::IUser& user) : _user(user) {}

  // During the tutorial, rules could leave the die only some of its numbers, though the present ones don't. If the
  // tutorial is skipped, OnStepMade gives the die all of them.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    const bool isTutorialSkipped = StaticOptions::SkipOptions.SkipTutorial && !StaticOptions::TestEnvironment;
    if (!isTutorialSkipped) co_return;
    _defaultDiceRoll = &_user.Metadata().Actions.Get("set_default_dice_roll");

    // The numbers of the die decide on which tile the player stops. If the configuration gives no prizes for stopping,
    // this doesn't matter, and the die can stay as it is.
    const Shared::ActionDescription& makeStep = _user.Metadata().Actions.Get("make_step");
    if (GivesPrizeForStopping(makeStep)) {
      _stepMade = makeStep.OnMade.Listen(Framework::On<&DisableChangeDiceRollRangeController::OnStepMade>(this));
    }
  }
  void StateDeactivate() override { _stepMade = {}; }

 private:
  static bool GivesPrizeForStopping(const Shared::ActionDescription& makeStep) {
    // A part of the action's reward depends on whether this was the last step of a roll. If so, it is TrueReward.
    const auto* const rewards = Shared::TryGet<Shared::RequirementReward>(*makeStep.Reward);
    return rewards && Shared::Exists<Shared::TileStandReward>(*rewards->TrueReward);
  }

  void OnStepMade(const Shared::ActionDescription&, Shared::IUser&) { _defaultDiceRoll->Make(_user); }

  Shared::IUser& _user;
  const Shared::ActionDescription* _defaultDiceRoll = nullptr;
  Framework::Subscription _stepMade;
};

namespace {
const Services<DiceIndexesUpdateController, DisableChangeDiceRollRangeController> services;
}  // namespace

}  // namespace Zendrik::Game
