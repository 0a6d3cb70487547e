#pragma once

#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/FSM/FsmStateMachine.h"

namespace Zendrik::Game {

class ButtonsInteractableController;
class GameStateMachineModel;
class IUIStatePopupFilter;
class UICommander;

enum class UIStateID { Empty, Default };

// The HUD has two states. During a session, it is in the state Default: screens are hidden and shown when the player
// goes from the board to the base and back, and features can block the board's buttons. After that, it is in the state
// Empty, in which neither happens.
class UIStateMachine : public FSM::FsmStateMachine<UIStateID, UIStateMachine> {
 public:
  UIStateMachine(Engine::Scope& scope, GameStateMachineModel& gameStateMachineModel, UICommander& uiCommander,
                 ButtonsInteractableController& buttonsInteractableController, IUIStatePopupFilter& uiStatePopupFilter);

  // The filter decides whether a game state may open and close a screen by itself.
  const IUIStatePopupFilter& Checker() const { return _uiStatePopupFilter; }

 private:
  void OnClosing() { SwitchState(UIStateID::Empty); }

  IUIStatePopupFilter& _uiStatePopupFilter;
  Framework::Subscription _closing;
};

}  // namespace Zendrik::Game
