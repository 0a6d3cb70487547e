#pragma once

#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/FSM/FsmStateMachine.h"

namespace Zendrik::Game {

class ButtonsInteractableController;
class GameStateMachineModel;
class IUIStatePopupFilter;
class UICommander;

enum class UIStateID { Empty, Default };

// In its default state the board's screens follow the game state, and their buttons the flags that block them. The
// loading of the first scenes enters that state, and the closing of the session leaves it.
class UIStateMachine : public FSM::FsmStateMachine<UIStateID, UIStateMachine> {
 public:
  UIStateMachine(Engine::Scope& scope, GameStateMachineModel& gameStateMachineModel, UICommander& uiCommander,
                 ButtonsInteractableController& buttonsInteractableController, IUIStatePopupFilter& uiStatePopupFilter);

  const IUIStatePopupFilter& Checker() const { return _uiStatePopupFilter; }

 private:
  void OnClosing() { SwitchState(UIStateID::Empty); }

  IUIStatePopupFilter& _uiStatePopupFilter;
  Framework::Subscription _closing;
};

}  // namespace Zendrik::Game
