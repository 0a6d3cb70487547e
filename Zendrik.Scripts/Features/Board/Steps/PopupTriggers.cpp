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
  if (!board || board->IsStepPlaying.Value()) return false;

  // Nothing may open while the board is being loaded, or while it is about to be replaced by the board of another path.
  if (_loading.IsOnScreen() || _pathChange.IsBoardStale) return false;

  const bool isCovered = !_screens.IsAvailableForPopup() || _popups.IsExecutingPopups();
  return !isCovered;
}

bool BoardRest::IsFree() const {
  if (!IsStill()) return false;
  const bool isChoosingWay = _scene.Root()->IsMakingDecision;
  const bool hasStepsLeft = _user.GetCounter("step").Amount() > 0;
  return !isChoosingWay && !hasStepsLeft;
}

// The popup may show a prize, and the HUD's counters, such as energy, shouldn't show the same prize earlier.
void PathIdleTriggerController::TryAddBlocker() {
  const bool isOnBoard = _states.IsIn<PathState>();  // the popup only opens there, and the player may have left
  if (isOnBoard && _popups.HasAwaitingPopups({PopupTriggerEvent::PathIdle})) FreezeCounters();
}

void PathIdleTriggerController::FreezeCounters() {
  _feedback.GlobalCurrencyFlag.AddUniqueFlag(_countersFlag);
}

void PathIdleTriggerController::UnfreezeCounters() {
  _feedback.GlobalCurrencyFlag.RemoveFlag(_countersFlag);
}

// Opens the popups that wait until nothing else happens on the board.
void PathIdleTriggerController::StateTick() {
  using enum PopupTriggerEvent;
  const bool isBoardStill = !_scenarios.NeedWait() && _board.IsStill();
  if (!isBoardStill) return;

  // The player may still have to choose a way at a fork, which can take long. Until then, only those popups open that
  // may open at any moment (Any), such as the one for something that the player has just bought.
  const bool canRoll = _board.IsFree();
  if (!canRoll) {
    if (_popups.HasAwaitingPopups({Any})) Framework::Forget(_popups.TryExecute(Any));
    return;
  }

  // After the last step, the HUD's counters, such as energy, may have been frozen, so that they don't show a prize
  // before a popup does. ExecutePopups unfreezes them when the popup is closed.
  const bool isPopupWaiting = _popups.HasAwaitingPopups({PathIdle});
  if (isPopupWaiting) {
    _tasks.Start(ExecutePopups());
  } else {
    UnfreezeCounters();
  }
}

// The HUD's counters may be frozen until a popup is closed, but this popup only opens on the board.
void PathIdleTriggerController::StateDeactivate() {
  UnfreezeCounters();
}

Awaiter<> PathIdleTriggerController::ExecutePopups() {
  co_await _popups.TryExecute(PopupTriggerEvent::PathIdle);
  UnfreezeCounters();
}

// Opens the popups that wait until the character has made all steps of a roll (PopupTriggerEvent::TileActivityEnd). The
// player can roll again only after these popups are closed.
class TileActivityEndTriggerController : public IStateTickable<PathState>, public IDisposable {
 public:
  TileActivityEndTriggerController(BoardRest& board, PopupManager& popups, ScenariosService& scenarios)
      : _board(board), _popups(popups), _scenarios(scenarios) {}

  void StateTick() override {
    if (_pushedScenario) return;                // the popups are about to open; ExecutePopups resets this then
    const bool hasRollEnded = _board.IsFree();  // whether the player could roll now
    if (!hasRollEnded || !_popups.HasAwaitingPopups({PopupTriggerEvent::TileActivityEnd})) return;

    // The player can't roll again until a scenario with needWait has ended. So let the popups open in such a scenario.
    _pushedScenario = true;
    _scenarios.Add(
        std::make_shared<AwaitTaskScenario>([this](CancellationToken) { return ExecutePopups(); }, /*needWait=*/true));
  }
  void Dispose() override { _scenarios.ForceDestroy(); }

 private:
  Awaiter<> ExecutePopups() {
    _pushedScenario = false;  // the scenario has begun
    return _popups.TryExecute(PopupTriggerEvent::TileActivityEnd);
  }

  BoardRest& _board;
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
