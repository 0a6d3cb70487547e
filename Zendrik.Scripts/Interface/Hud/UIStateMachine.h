#pragma once

#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/FSM/FsmStateMachine.h"

namespace Zendrik::Game {

class ButtonsInteractableController;
class GameStateMachineModel;
class IUIStatePopupFilter;
class UICommander;

enum class UIStateID { Empty, Default };

// Decides whether the HUD changes by itself. In the state Default, screens are hidden and shown when the player goes
// from the board to the base and back, and features can block the board's buttons. In the state Empty, neither happens.
// Default begins when the first scenes are loaded, and ends with the session.
class UIStateMachine : public FSM::FsmStateMachine<UIStateID, UIStateMachine> {
 public:
  UIStateMachine(Engine::Scope& scope, GameStateMachineModel& gameStateMachineModel, UICommander& uiCommander,
                 ButtonsInteractableController& buttonsInteractableController, IUIStatePopupFilter& uiStatePopupFilter);

  // Returns the filter that decides whether a game state may open and close a screen by itself.
  const IUIStatePopupFilter& Checker() const { return _uiStatePopupFilter; }

 private:
  void OnClosing() { SwitchState(UIStateID::Empty); }

  IUIStatePopupFilter& _uiStatePopupFilter;
  Framework::Subscription _closing;
};

}  // namespace Zendrik::Game
