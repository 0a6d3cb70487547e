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

// Whether something may come up on the board by itself: popups and lessons ask it. A service of the session.
class BoardRest {
 public:
  BoardRest(AvailableForPopupViewObserver& screens, PathSceneProvider& scene, PopupManager& popups, Shared::IUser& user,
            ILoadingScreen& loading, ChangePathModel& pathChange)
      : _screens(screens), _scene(scene), _popups(popups), _user(user), _loading(loading), _pathChange(pathChange) {}

  // Not during a roll, up to its last step, nor over a fork or another screen.
  bool IsFree() const;
  // Nothing moves or shows, but the board may wait for the player, as a fork does.
  bool IsStill() const;

 private:
  AvailableForPopupViewObserver& _screens;
  PathSceneProvider& _scene;
  PopupManager& _popups;
  Shared::IUser& _user;
  ILoadingScreen& _loading;
  ChangePathModel& _pathChange;
};

// Runs the popups that wait for a moment in which nothing happens on the board.
class PathIdleTriggerController : public IStateActivatable<PathState>, public IStateTickable<PathState> {
 public:
  PathIdleTriggerController(BoardRest& rest, PopupManager& popups, ScenariosService& scenarios,
                            IUIFeedbackContext& feedback, const GameStateMachineModel& states)
      : _rest(rest), _popups(popups), _scenarios(scenarios), _feedback(feedback), _states(states) {}

  // Holds the counters of the HUD until such popups have shown what they add to them, or the player leaves the board.
  void TryAddBlocker();

  Awaiter<> StateActivateAsync(CancellationToken) override { co_return; }
  void StateTick() override;
  void StateDeactivate() override;

 private:
  Awaiter<> ExecutePopups();

  BoardRest& _rest;
  PopupManager& _popups;
  ScenariosService& _scenarios;
  IUIFeedbackContext& _feedback;
  const GameStateMachineModel& _states;
  Shared::ConstFlag _countersFlag{true};
  Framework::Tasks _tasks;
};

}  // namespace Zendrik::Game
