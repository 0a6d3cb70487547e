#include "Zendrik.Scripts/Features/Board/Steps/PopupTriggers.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Loading/ChangePathModel.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

bool BoardRest::IsStill() const {
  const PathSceneRoot* const board = _scene.Root();
  return board && !board->IsStepPlaying.Value() && !_loading.IsOnScreen() && !_pathChange.IsBoardStale &&
         _screens.IsAvailableForPopup() && !_popups.IsExecutingPopups();
}

bool BoardRest::IsFree() const {
  return IsStill() && !_scene.Root()->IsMakingDecision && _user.GetCounter("step").Amount() <= 0;
}

void PathIdleTriggerController::TryAddBlocker() {
  // A step may end after the player has left the board.
  if (_states.IsIn<PathState>() && _popups.HasAwaitingPopups({PopupTriggerEvent::PathIdle})) {
    _feedback.GlobalCurrencyFlag.AddUniqueFlag(_countersFlag);
  }
}

void PathIdleTriggerController::StateTick() {
  using enum PopupTriggerEvent;
  if (_scenarios.NeedWait() || !_rest.IsStill()) return;
  if (!_rest.IsFree()) {
    // What is bought or tapped at a fork is shown there.
    if (_popups.HasAwaitingPopups({Any})) Framework::Forget(_popups.TryExecute(Any));
  } else if (_popups.HasAwaitingPopups({PathIdle})) {
    _tasks.Start(ExecutePopups());
  } else {
    // What the counters were held for may have come up by another trigger.
    _feedback.GlobalCurrencyFlag.RemoveFlag(_countersFlag);
  }
}

void PathIdleTriggerController::StateDeactivate() {
  _feedback.GlobalCurrencyFlag.RemoveFlag(_countersFlag);
}

Awaiter<> PathIdleTriggerController::ExecutePopups() {
  co_await _popups.TryExecute(PopupTriggerEvent::PathIdle);
  _feedback.GlobalCurrencyFlag.RemoveFlag(_countersFlag);
}

// Opens the popups that wait until the character has made all steps of a roll (PopupTriggerEvent::TileActivityEnd). The
// player can roll again only after these popups are closed.
class TileActivityEndTriggerController : public IStateTickable<PathState>, public IDisposable {
 public:
  TileActivityEndTriggerController(BoardRest& rest, PopupManager& popups, ScenariosService& scenarios)
      : _rest(rest), _popups(popups), _scenarios(scenarios) {}

  void StateTick() override {
    if (_pushedScenario || !_rest.IsFree() || !_popups.HasAwaitingPopups({PopupTriggerEvent::TileActivityEnd})) return;
    _pushedScenario = true;
    _scenarios.Add(std::make_shared<AwaitTaskScenario>(
        [this](CancellationToken) {
          _pushedScenario = false;
          return _popups.TryExecute(PopupTriggerEvent::TileActivityEnd);
        },
        true));
  }
  void Dispose() override { _scenarios.ForceDestroy(); }

 private:
  BoardRest& _rest;
  PopupManager& _popups;
  OwnScenarios _scenarios;
  bool _pushedScenario = false;
};

// Keeps the counters in the HUD from changing while a step is shown. The player's state already contains what the step
// gives, so the counters would show it before the character has arrived.
class PathStateBlockerCountersController : public IStateActivatable<PathState> {
 public:
  PathStateBlockerCountersController(PathSceneProvider& scene, IUIFeedbackContext& feedback)
      : _scene(scene), _hold(feedback.GlobalCurrencyFlag) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _hold.AddUniqueFlag(_scene.Root()->IsStepPlaying);
    co_return;
  }
  void StateDeactivate() override {
    if (PathSceneRoot* scene = _scene.Root()) _hold.RemoveFlag(scene->IsStepPlaying);
  }

 private:
  PathSceneProvider& _scene;
  Shared::OrFlag& _hold;
};

namespace {
const Services<BoardRest, PathIdleTriggerController, TileActivityEndTriggerController,
               PathStateBlockerCountersController>
    services;
}  // namespace

}  // namespace Zendrik::Game
