#pragma once

#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

class AvailableForPopupViewObserver;
class BiomePanelViewModel;
struct ChangePathModel;
class ILoadingScreen;
struct IUIFeedbackContext;
struct PathSceneProvider;
class PopupManager;
class ScenariosService;

// Whether a popup may come up on the board by itself: not during a roll, up to its last step, nor over a fork, another
// window, the sign of a new location or a lesson. Of what begins at the same moment, a popup is the last.
class BoardRest : public IStateActivatable<PathState>, public IStateTickable<PathState> {
 public:
  BoardRest(AvailableForPopupViewObserver& screens, PathSceneProvider& scene, PopupManager& popups, Shared::IUser& user,
            ILoadingScreen& loading, ChangePathModel& pathChange, BiomePanelViewModel& sign)
      : _screens(screens),
        _scene(scene),
        _popups(popups),
        _user(user),
        _loading(loading),
        _pathChange(pathChange),
        _sign(sign) {}

  bool IsFree() const { return _freeFrames >= FramesForOthers && IsFreeNow(); }
  // Nothing moves, but the board may wait for the player, as a fork does.
  bool IsStill() const;

  Awaiter<> StateActivateAsync(CancellationToken) override { co_return; }
  void StateTick() override;
  void StateDeactivate() override { _freeFrames = 0; }

 private:
  static constexpr int FramesForOthers = 3;

  bool IsFreeNow() const;

  AvailableForPopupViewObserver& _screens;
  PathSceneProvider& _scene;
  PopupManager& _popups;
  Shared::IUser& _user;
  ILoadingScreen& _loading;
  ChangePathModel& _pathChange;
  BiomePanelViewModel& _sign;
  int _freeFrames = 0;
  bool _isSignSeen = false;  // by whoever has touched anything: it may be what brings a popup up
};

// Runs the popups that wait for a moment in which nothing happens on the board. Those that may come up anywhere don't
// wait for a board that lies under a window: what is bought there is shown there.
class PathIdleTriggerController : public IStateActivatable<PathState>, public IStateTickable<PathState> {
 public:
  PathIdleTriggerController(BoardRest& rest, PopupManager& popups, ScenariosService& scenarios,
                            IUIFeedbackContext& feedback)
      : _rest(rest), _popups(popups), _scenarios(scenarios), _feedback(feedback) {}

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
  Shared::ConstFlag _countersFlag{true};
};

}  // namespace Zendrik::Game
