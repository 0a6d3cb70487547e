#pragma once

#include <fmt/core.h>

#include <map>
#include <memory>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/EnumName.h"
#include "Orvane.Tools/Reactive/Property.h"

// A state machine in which each state is an object. SwitchState tells the old state that it is left, and the new one
// that it is entered.
//
//   class UIStateMachine : public FsmStateMachine<UIStateID, UIStateMachine> {
//    public:
//     UIStateMachine() { RegisterState(std::make_unique<EmptyState>(*this)); }
//   };
namespace FSM {

template <class TIdentifier, class TStateMachine>
class FsmState {
 public:
  virtual ~FsmState() = default;

  virtual TIdentifier Id() const = 0;
  // `prevState` is null if this is the machine's first state.
  virtual void OnEnter(FsmState* /*prevState*/) {}
  virtual void Update() {}
  virtual void OnExit(FsmState& /*nextState*/) {}

 protected:
  explicit FsmState(TStateMachine& stateMachine) : StateMachine(stateMachine) {}

  TStateMachine& StateMachine;
};

template <class TIdentifier, class TStateMachine>
class FsmStateMachine {
 public:
  using FsmStateType = FsmState<TIdentifier, TStateMachine>;

  FsmStateType* State() const { return _state; }  // null before the first call of SwitchState
  const Tools::Property<TIdentifier>& CurrentState() const { return _currentState; }

  // OnEnter may call this to go on to another state at once. CurrentState then skips the state in between.
  void SwitchState(TIdentifier id) {
    const auto found = _states.find(id);
    if (found == _states.end()) {
      throw Framework::NotSupportedError(fmt::format("State '{0}' not registered", Framework::EnumName(id)));
    }
    FsmStateType* const next = found->second.get();
    if (_state) _state->OnExit(*next);

    FsmStateType* const previous = _state;
    _state = next;
    next->OnEnter(previous);
    const bool hasSwitchedAgain = _state != next;  // OnEnter may have called this function
    if (!hasSwitchedAgain) _currentState.SetValue(id);
  }
  void Update() {
    if (_state) _state->Update();
  }

 protected:
  FsmStateMachine() = default;
  ~FsmStateMachine() = default;

  void RegisterState(std::unique_ptr<FsmStateType> state) {
    const TIdentifier id = state->Id();
    const bool isNew = _states.try_emplace(id, std::move(state)).second;
    if (!isNew) throw Framework::DuplicateKeyError();
  }

 private:
  std::map<TIdentifier, std::unique_ptr<FsmStateType>> _states;
  FsmStateType* _state = nullptr;
  Tools::Property<TIdentifier> _currentState;
};

}  // namespace FSM
