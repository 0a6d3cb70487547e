#pragma once

#include <optional>

#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Session/States/State.h"

// Holds the current game state (see State.h), such as the board or the base, and switches from one state to another.
// Only one switch can happen at a time. This object exists longer than a session and its states.
//
// Features listen to the events here. To switch, they call the ZendrikStateMachine.
namespace Zendrik::Game {

class GameStateMachineModel : public Service {
 public:
  // Passes the previous state, which is null at the very first switch, and the next state.
  using GameStateChanged = Framework::Event<IState*, IState&>;

  ~GameStateMachineModel() override { OwnCoroutines().Abandon(); }

  // Raised before the previous state is left.
  mutable GameStateChanged OnBeforeEnterState;
  // Raised after the next state has been entered.
  mutable GameStateChanged OnGameStateChange;
  // Raised if a service throws an error while it is activated. The services after it aren't activated then.
  Framework::Event<const IState&, const std::exception_ptr&> OnActivationFailed;
  // True until all services of the next state are active. Meanwhile, the counters on the screen keep their values.
  Tools::Property<bool> Flag;
  void FreezeCounters(bool areFrozen) { Flag.SetValue(areFrozen); }

  // Null before the first switch.
  IState* State() const { return _state; }
  template <class TState>
  bool IsIn() const {
    return _state && _state->Is<TState>();
  }
  bool IsSwitchingState() const { return _switch.has_value(); }

  // Does nothing if another switch is under way. Throws an InvalidOperationError if `nextState` is already the current
  // state. If `token` is cancelled before the next state is entered, the switch ends without an error. With
  // `preloadNextStateScene`, the next scene is loaded before the current state is left.
  Awaiter<> SwitchState(IState& nextState, CancellationToken token = {}, bool preloadNextStateScene = false);
  // If a switch is under way, whoever waits for it gets a CancelledError.
  void EndSession(EmptyState& emptyState);

 private:
  class Switching;

  void Leave(IState* previous, IState& next, const CancellationToken& sessionEnded) const;

  IState* _state = nullptr;
  std::optional<Framework::CancellationSource> _switch;  // set during a switch; EndSession cancels it
  EmptyState _betweenSessions;                           // the current state after EndSession
};

}  // namespace Zendrik::Game
