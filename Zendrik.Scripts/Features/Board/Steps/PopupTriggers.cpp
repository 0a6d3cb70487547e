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

// Returns whether nothing moves on the board, and nothing covers it.
bool BoardRest::IsStill() const {
  const PathSceneRoot* const board = _scene.Root();
  if (!board || board->IsStepPlaying.Value()) return false;

  // Nothing may open while the board is being loaded, or while it is about to be replaced by the board of another path.
  if (_loading.IsOnScreen() || _pathChange.IsBoardStale) return false;

  const bool isCovered = !_screens.IsAvailableForPopup() || _popups.IsExecutingPopups();
  return !isCovered;
}

// Returns whether the player could roll the dice now.
bool BoardRest::IsFree() const {
  if (!IsStill()) return false;
  const bool isChoosingWay = _scene.Root()->IsMakingDecision;
  const bool hasStepsLeft = _user.GetCounter("step").Amount() > 0;
  return !isChoosingWay && !hasStepsLeft;
}

// Called after each step. If a popup is waiting to show what the player has got, the HUD's counters, such as energy,
// keep their old values until the popup has been closed.
void PathIdleTriggerController::TryAddBlocker() {
  // The player may have left the board while the step was still shown. In this case, the counters must go on changing,
  // because the popup only opens on the board.
  if (!_states.IsIn<PathState>()) return;

  // As long as GlobalCurrencyFlag contains a flag that is true, the HUD's counters don't change.
  const bool isPopupWaiting = _popups.HasAwaitingPopups({PopupTriggerEvent::PathIdle});
  if (isPopupWaiting) _feedback.GlobalCurrencyFlag.AddUniqueFlag(_countersFlag);
}

// Lets the HUD's counters change again, if TryAddBlocker has stopped them.
void PathIdleTriggerController::LetCountersChange() {
  _feedback.GlobalCurrencyFlag.RemoveFlag(_countersFlag);
}

// Called in each frame: opens the popups that are waiting, as soon as nothing happens on the board.
void PathIdleTriggerController::StateTick() {
  using enum PopupTriggerEvent;
  const bool isBoardStill = !_scenarios.NeedWait() && _rest.IsStill();
  if (!isBoardStill) return;

  // Nothing moves, but the player can't roll yet, for example because they have to choose a way at a fork. This can
  // take long. So don't let all popups wait for it: open those that may open at any moment (Any), such as the one for
  // something that the player has just bought.
  const bool canRoll = _rest.IsFree();
  if (!canRoll) {
    if (_popups.HasAwaitingPopups({Any})) Framework::Forget(_popups.TryExecute(Any));
    return;
  }

  const bool isPopupWaiting = _popups.HasAwaitingPopups({PathIdle});
  if (isPopupWaiting) {
    _tasks.Start(ExecutePopups());
  } else {
    LetCountersChange();  // TryAddBlocker may have stopped them for a popup that no longer waits
  }
}

// Called when the player leaves the board: lets the HUD's counters change again. TryAddBlocker may have stopped them
// until a popup is closed, but this popup only opens on the board.
void PathIdleTriggerController::StateDeactivate() {
  LetCountersChange();
}

// Opens the waiting popups, and lets the HUD's counters change again when the popups are closed.
Awaiter<> PathIdleTriggerController::ExecutePopups() {
  co_await _popups.TryExecute(PopupTriggerEvent::PathIdle);
  LetCountersChange();
}

// Opens the popups that wait until the character has made all steps of a roll (PopupTriggerEvent::TileActivityEnd). The
// player can roll again only after these popups are closed.
class TileActivityEndTriggerController : public IStateTickable<PathState>, public IDisposable {
 public:
  TileActivityEndTriggerController(BoardRest& rest, PopupManager& popups, ScenariosService& scenarios)
      : _rest(rest), _popups(popups), _scenarios(scenarios) {}

  // Called in each frame: opens the popups that are waiting, as soon as the character has made all steps of a roll.
  void StateTick() override {
    if (_pushedScenario) return;  // the popups are about to open
    const bool hasRollEnded = _rest.IsFree();
    if (!hasRollEnded || !_popups.HasAwaitingPopups({PopupTriggerEvent::TileActivityEnd})) return;

    // Open the popups in a scenario for which the game has to wait. So the dice can't be rolled before the popups are
    // closed.
    _pushedScenario = true;
    _scenarios.Add(
        std::make_shared<AwaitTaskScenario>([this](CancellationToken) { return ExecutePopups(); }, /*needWait=*/true));
  }
  void Dispose() override { _scenarios.ForceDestroy(); }

 private:
  // Called when the scenario begins. The scenario ends when the popups are closed.
  Awaiter<> ExecutePopups() {
    _pushedScenario = false;
    return _popups.TryExecute(PopupTriggerEvent::TileActivityEnd);
  }

  BoardRest& _rest;
  PopupManager& _popups;
  OwnScenarios _scenarios;
  bool _pushedScenario = false;  // whether the scenario is waiting for its turn
};

// Keeps the counters in the HUD from changing while a step is shown. The player's state already contains what the step
// gives, so the counters would show it before the character has arrived.
class PathStateBlockerCountersController : public IStateActivatable<PathState> {
 public:
  PathStateBlockerCountersController(PathSceneProvider& scene, IUIFeedbackContext& feedback)
      : _scene(scene), _countersStop(feedback.GlobalCurrencyFlag) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    // From now on, the counters don't change while IsStepPlaying is true.
    _countersStop.AddUniqueFlag(_scene.Root()->IsStepPlaying);
    co_return;
  }
  void StateDeactivate() override {
    if (PathSceneRoot* scene = _scene.Root()) _countersStop.RemoveFlag(scene->IsStepPlaying);
  }

 private:
  PathSceneProvider& _scene;
  Shared::OrFlag& _countersStop;  // while it is true, the HUD's counters don't change
};

namespace {
const Services<BoardRest, PathIdleTriggerController, TileActivityEndTriggerController,
               PathStateBlockerCountersController>
    services;
}  // namespace

}  // namespace Zendrik::Game
