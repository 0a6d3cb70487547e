#include "Zendrik.Scripts/Interface/Hud/UIStateMachine.h"

#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"
#include "Zendrik.Scripts/Interface/Hud/ViewGroupsController.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

const Services<UIStateMachine> services;

using UIState = UIStateMachine::FsmStateType;

// This state begins when the session ends.
class EmptyUIState final : public UIState {
 public:
  explicit EmptyUIState(UIStateMachine& machine) : UIState(machine) {}

  UIStateID Id() const override { return UIStateID::Empty; }
};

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

// During a session, the HUD is in the DefaultState, and changes when the player goes from the board to the base. At the
// end of the session, the EmptyUIState begins, in which nothing changes any more.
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
