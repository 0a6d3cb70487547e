#include "Zendrik.Scripts/Interface/Hud/UIStateMachine.h"

#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"
#include "Zendrik.Scripts/Interface/Hud/ViewGroupsController.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

const Services<UIStateMachine> services;

using UIState = UIStateMachine::FsmStateType;

// The state that begins when the session ends. It does nothing, so screens aren't hidden or shown any more when the
// player goes from the board to the base.
class EmptyUIState final : public UIState {
 public:
  explicit EmptyUIState(UIStateMachine& machine) : UIState(machine) {}

  UIStateID Id() const override { return UIStateID::Empty; }
};

// The state during the session. Screens are hidden and shown when the player goes from the board to the base and back,
// and features can block the board's buttons.
class DefaultState final : public UIState {
 public:
  DefaultState(UIStateMachine& machine, GameStateMachineModel& states, UICommander& uiCommander,
               ButtonsInteractableController& buttons)
      : UIState(machine), _buttonsInteractableController(buttons), _viewGroupsController(states, uiCommander) {}

  UIStateID Id() const override { return UIStateID::Default; }

  void OnEnter(UIState*) override {
    _viewGroupsController.Init();
    _buttonsInteractableController.Init();
  }
  void OnExit(UIState&) override {
    FeatureLocksStorage::ClearAll();
    _buttonsInteractableController.Clear();
    _viewGroupsController.Clear();
  }

 private:
  ButtonsInteractableController& _buttonsInteractableController;
  ViewGroupsController _viewGroupsController;
};

}  // namespace

// The HUD has two states. In DefaultState, its screens change when the player goes from the board to the base and back.
// When the session ends, EmptyUIState begins, in which nothing changes any more. The popup filter decides whether a
// game state may open and close a screen by itself.
UIStateMachine::UIStateMachine(Engine::Scope& scope, GameStateMachineModel& gameStateMachineModel,
                               UICommander& uiCommander, ButtonsInteractableController& buttonsInteractableController,
                               IUIStatePopupFilter& uiStatePopupFilter)
    : _uiStatePopupFilter(uiStatePopupFilter),
      _closing(scope.Closing.Listen(Framework::On<&UIStateMachine::OnClosing>(this))) {
  RegisterState(std::make_unique<EmptyUIState>(*this));
  RegisterState(
      std::make_unique<DefaultState>(*this, gameStateMachineModel, uiCommander, buttonsInteractableController));
}

}  // namespace Zendrik::Game
