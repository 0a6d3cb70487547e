#pragma once

#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

class AvailableForPopupViewObserver;
struct ChangePathModel;
class GameStateMachineModel;
class ILoadingScreen;
struct IUIFeedbackContext;
struct PathSceneProvider;
class PopupManager;
class ScenariosService;

// Tells popups and lessons whether they may open on the board by themselves.
class BoardRest {
 public:
  BoardRest(AvailableForPopupViewObserver& screens, PathSceneProvider& scene, PopupManager& popups, Shared::IUser& user,
            ILoadingScreen& loading, ChangePathModel& pathChange)
      : _screens(screens), _scene(scene), _popups(popups), _user(user), _loading(loading), _pathChange(pathChange) {}

  // Returns true if the player could roll the dice now.
  bool IsFree() const;
  // Returns true if nothing moves on the board and no other screen covers it. Unlike IsFree, this is also the case
  // while the player has to choose a way at a fork.
  bool IsStill() const;

 private:
  AvailableForPopupViewObserver& _screens;
  PathSceneProvider& _scene;
  PopupManager& _popups;
  Shared::IUser& _user;
  ILoadingScreen& _loading;
  ChangePathModel& _pathChange;
};

// Opens the popups that wait for a moment in which nothing happens on the board (PopupTriggerEvent::PathIdle).
class PathIdleTriggerController : public IStateActivatable<PathState>, public IStateTickable<PathState> {
 public:
  PathIdleTriggerController(BoardRest& board, PopupManager& popups, ScenariosService& scenarios,
                            IUIFeedbackContext& feedback, const GameStateMachineModel& states)
      : _board(board), _popups(popups), _scenarios(scenarios), _feedback(feedback), _states(states) {}

  // Call this after each step. If a popup waits, the HUD's counters, such as energy, keep the values that they show
  // until the popup is closed or the player leaves the board.
  void TryAddBlocker();

  Awaiter<> StateActivateAsync(CancellationToken) override { co_return; }
  void StateTick() override;
  void StateDeactivate() override;

 private:
  Awaiter<> ExecutePopups();
  void FreezeCounters();
  void UnfreezeCounters();

  BoardRest& _board;
  PopupManager& _popups;
  ScenariosService& _scenarios;
  IUIFeedbackContext& _feedback;
  const GameStateMachineModel& _states;
  Shared::ConstFlag _countersFlag{true};  // while it is in GlobalCurrencyFlag, the HUD's counters are frozen
  Framework::Tasks _tasks;
};

}  // namespace Zendrik::Game
