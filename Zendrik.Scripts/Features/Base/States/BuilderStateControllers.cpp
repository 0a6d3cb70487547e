// Small services that work in several game states of the base: while it is built, repaired or visited.

#include "Engine/Interface/Button.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingCards.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderHooks.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Analytics/Performance.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

// Shows the screen of the base, and reacts to its buttons.
class LeaveBuilderController final : public IAnyBaseActivatable, Bindings {
 public:
  LeaveBuilderController(ShownBuilder& shown, ZendrikStateMachine& machine, Shared::IUser& user,
                         BuilderCloseButton& closeButton)
      : _shown(shown), _machine(machine), _user(user), _closeButton(closeButton) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    BuilderSceneRoot& root = *_shown.Root();
    BuilderScreenUIPresenterBase& screen = _shown.Screen();
    screen.InitBuilderViewDescription(*root.BuilderDescription);  // shows the progress of this base
    screen.ChangeButtonLockState(/*needWait=*/false);             // the buttons can be pressed
    screen.ShowView();

    Follow(root.BuilderObject->BuilderFloors.AvailableFloorsAmount(), [this, &screen](int floors) {
      // Chests that raiders have broken are repaired first, and the player stays on their floor.
      const bool hasBrokenChests = Shared::HasBrokeBuilding(_user).has_value();
      const bool canChangeFloor = floors > 1 && !hasBrokenChests;
      screen.View()->ChangeBuilderElevationButton->Owner().SetActive(canChangeFloor);
    });
    Listen(screen.OnCloseClick, [this] {
      _closeButton.OnClickCloseTrigger.Call();  // the analytics wait for this
      _machine.ExitBuilderState();
    });
    Listen(screen.OnChangeElevation, [&root] { root.ChangeBuilderElevation(); });
    co_return;
  }
  void StateDeactivate() override {
    ClearBindings();
    _shown.Screen().HideView();
  }

 private:
  ShownBuilder& _shown;
  ZendrikStateMachine& _machine;
  Shared::IUser& _user;
  BuilderCloseButton& _closeButton;
};

// Plays the animations that the scene and the cards have queued. While the game is blurred behind a window, the
// animations stand still. While the scene is playing something, the player can't leave the base.
class BuilderAnimationsController final : public IWorkedBaseActivatable, public IWorkedBaseTickable {
 public:
  BuilderAnimationsController(BuilderSceneProvider& scene, BuilderScreenUIPresenter& screen, BlurController& blur)
      : _scene(scene), _screen(screen), _blur(blur) {}

  Awaiter<> StateActivateAsync(CancellationToken) override { co_return; }
  void StateTick() override {
    if (_blur.IsActive()) return;  // a window covers the base, and its animations go on afterwards
    const Ref<BuilderSceneRoot> root = _scene.Root();
    root->Animations->EvaluateTick();
    _screen.BuildingCards.CardsAnimation.EvaluateTick();

    // `root` is null if one of the animations has just led the player out of the base.
    if (root) _screen.ChangeButtonLockState(root->Animations->NeedWait());
  }
  void StateDeactivate() override {
    if (_scene.Root()) _scene.Root()->Animations->ForceDestroy();
    _screen.BuildingCards.CardsAnimation.ForceDestroy();
  }

 private:
  BuilderSceneProvider& _scene;
  BuilderScreenUIPresenter& _screen;
  BlurController& _blur;
};

// Opens the popups that wait until the player is in a base and nothing else is happening.
class BuilderIdleTriggerController final : public IAnyBaseTickable {
 public:
  BuilderIdleTriggerController(PopupManager& popups, GameStateMachineModel& states)
      : _popups(popups), _states(states) {}

  void StateTick() override {
    using enum PopupTriggerEvent;
    // Some popups are meant for the base that is being built, and others for a finished or damaged base.
    const PopupTriggerEvent trigger = _states.IsIn<BuilderState>() ? BuilderIdle : CompletedBuilderIdle;
    if (_popups.IsDue(trigger)) Forget(_popups.TryExecute(trigger));
  }

 private:
  PopupManager& _popups;
  GameStateMachineModel& _states;
};

const Services<LeaveBuilderController, BuilderAnimationsController, BuilderIdleTriggerController> services;

}  // namespace Zendrik::Game
