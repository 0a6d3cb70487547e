#pragma once

#include <cstdint>

#include "Orvane.Tools/Reactive/Property.h"
#include "Orvane.Tools/Reactive/Trigger.h"

namespace Tools::StateMachine {

// The current state of a state machine, and the time in milliseconds at which the machine has entered this state.
template <class TState>
class StateMachineModel {
 public:
  const Property<TState>& State() const { return _state; }
  std::int64_t StateStartTs() const { return _stateStartTs; }
  // Called when ForceSetState sets the state that the machine is already in.
  const Trigger1<TState>& StateWasForceSet() const { return _stateWasForceSet; }

  // If the machine is already in this state, only StateStartTs changes.
  void SetState(TState state, std::int64_t now) {
    _stateStartTs = now;
    _state.SetValue(state);
  }
  // If the machine is already in this state, it leaves the state and enters it again.
  void ForceSetState(TState state, std::int64_t now) {
    const bool isCurrent = state == _state.Value();
    SetState(state, now);
    if (isCurrent) _stateWasForceSet.Call(state);
  }

 private:
  Property<TState> _state;
  std::int64_t _stateStartTs = 0;
  Trigger1<TState> _stateWasForceSet;
};

}  // namespace Tools::StateMachine
