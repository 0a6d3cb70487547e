#pragma once

#include <optional>

#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Session/States/State.h"

// Holds the one current game state, and makes one switch at a time. It outlives the sessions and their states. Features
// listen here, and switch through the ZendrikStateMachine.
namespace Zendrik::Game {

class GameStateMachineModel : public Service {
 public:
  // The previous state, which is null at the very first switch, and the next one.
  using GameStateChanged = Framework::Event<IState*, IState&>;

  ~GameStateMachineModel() override { OwnCoroutines().Abandon(); }

  // Before the previous state is left, and after the next one has been entered.
  mutable GameStateChanged OnBeforeEnterState;
  mutable GameStateChanged OnGameStateChange;
  // A hook of a state that has been entered has thrown. The rest of them are not activated.
  Framework::Event<const IState&, const std::exception_ptr&> OnActivationFailed;
  // Up from leaving one state with a scene until the hooks of the next are active. The counters on the screen keep
  // their values meanwhile.
  Tools::Property<bool> Flag;

  // Null before the first switch.
  IState* State() const { return _state; }
  template <class TState>
  bool IsIn() const {
    return _state && _state->Is<TState>();
  }
  bool IsSwitchingState() const { return _switch.has_value(); }

  // During another switch the request is dropped; one for the current state is an error. However a switch ends, the
  // next one is accepted.
  Awaiter<> SwitchState(IState& nextState, CancellationToken token = {}, bool preloadNextStateScene = false);
  // Ends a switch that is under way as cancelled, leaves the current state, and lets go of the session's states.
  void EndSession(EmptyState& emptyState);

 private:
  IState* _state = nullptr;
  std::optional<Framework::CancellationSource> _switch;
  EmptyState _betweenSessions;
};

}  // namespace Zendrik::Game
