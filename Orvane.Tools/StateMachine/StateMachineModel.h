#pragma once

#include <cstdint>

#include "Orvane.Tools/Reactive/Property.h"
#include "Orvane.Tools/Reactive/Trigger.h"

namespace Tools::StateMachine {

// The current state of a machine and when it was entered, in milliseconds of the machine's clock.
template <class TState>
class StateMachineModel {
 public:
  const Property<TState>& State() const { return _state; }
  std::int64_t StateStartTs() const { return _stateStartTs; }
  // Called when the state was set by force to what it is already.
  const Trigger1<TState>& StateWasForceSet() const { return _stateWasForceSet; }

  // Setting the current state restarts its time only.
  void SetState(TState state, std::int64_t now) {
    _stateStartTs = now;
    _state.SetValue(state);
  }
  // Setting the current state leaves it and enters it again.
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
