#pragma once

#include <algorithm>
#include <functional>
#include <list>
#include <memory>
#include <vector>

#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// The modes of a camera, such as "the player drags it" and "it flies to a building". Each mode is a state, with
// conditions under which the camera changes to other modes:
//
//   machine.RegisterState<FreeMove>(camera).RegisterCondition(Mode::Lock, [](Camera& of) { return of.IsBusy; });
//   machine.RegisterState<Lock>(camera).RegisterCondition(Mode::FreeMove);   // always
//
// The conditions are tried in each frame. If a state's NeedWait returns true, they are only tried after its
// EvaluateTick has returned true.
namespace Zendrik::Game {

// For code that doesn't know which modes the camera has.
class IScenarioStateMachine : public IProcessableObject {
 public:
  virtual void DoUpdate() = 0;  // called in each frame
  bool IsCurrentProcess() const override { return false; }
  void SpeedUp() override {}

 protected:
  [[noreturn]] static void ThrowNotRegistered(int id);
};

// If the camera of a scene has several modes, the root component of the scene derives from this class.
// CameraScenarioController then calls DoUpdate of this state machine in each frame.
struct CameraStateMachineHolder {
  std::unique_ptr<IScenarioStateMachine> CameraStateMachine;
};

// A service that can stop the cameras of the map and of bases, for instance because it shows something over the scene.
class ICameraScenarioBlocker {
 public:
  virtual ~ICameraScenarioBlocker() = default;
  virtual bool BlocksCameraScenario() const = 0;
};

// `TIdentifier` is the enum that names the modes.
template <class TIdentifier>
class ScenarioState : public IScenario {
 public:
  virtual TIdentifier Id() const = 0;
  bool NeedWait() const override { return true; }
};

// `Context` is the camera system that the mode moves.
template <class TIdentifier, class TContext>
class ContextScenarioState : public ScenarioState<TIdentifier> {
 public:
  explicit ContextScenarioState(TContext& context) : Context(context) {}

  TContext& Context;
};

template <class TIdentifier, class TContext>
class ScenarioStateMachine : public IScenarioStateMachine {
 public:
  using Condition = std::function<bool(TContext&)>;

  // A state, and the conditions under which the machine changes from it to others.
  class StateSlot {
   public:
    // If several conditions return true, the target that was registered first wins.
    StateSlot& RegisterCondition(TIdentifier target, Condition condition = [](TContext&) { return true; }) {
      // The new condition comes after the others for the same target, so that the target that was registered first is
      // always tried first, with all its conditions.
      const auto end = _conditions.end();
      const auto firstOfTarget = std::ranges::find(_conditions, target, &Way::first);
      const auto nextTarget = std::ranges::find_if(firstOfTarget, end, [&](Way& way) { return way.first != target; });
      _conditions.emplace(nextTarget, target, std::move(condition));
      return *this;
    }

   private:
    friend ScenarioStateMachine;
    using Way = std::pair<TIdentifier, Condition>;

    std::unique_ptr<ScenarioState<TIdentifier>> _state;
    std::vector<Way> _conditions;
  };

  explicit ScenarioStateMachine(TContext& context) : Context(context) {}

  TContext& Context;

  // The id changes only after the new state has been started.
  const Tools::Property<TIdentifier>& CurrentState() const { return _currentStateId; }
  // Returns null before the first state, and for one frame whenever the machine begins again with its first state.
  ScenarioState<TIdentifier>* State() const { return _current ? _current->_state.get() : nullptr; }

  // The machine begins with the first state that was added.
  template <class TState, class... Arguments>
  StateSlot& RegisterState(Arguments&&... arguments) {
    auto state = std::make_unique<TState>(std::forward<Arguments>(arguments)...);
    if (StateSlot* const known = Find(state->Id())) return *known;
    _states.emplace_back()._state = std::move(state);
    return _states.back();
  }

  void SwitchState(TIdentifier id) {
    StateSlot* const slot = Find(id);
    if (!slot) ThrowNotRegistered(static_cast<int>(id));
    if (_current == slot) return;
    _current = slot;
    slot->_state->Start();
    _currentStateId.SetValue(id);
  }

  void DoUpdate() override {
    if (!_current) {
      if (!_states.empty()) SwitchState(_states.front()._state->Id());
      return;
    }

    const bool needWait = State()->NeedWait();
    const bool hasFinished = State()->EvaluateTick();
    if (needWait && !hasFinished) return;

    // A state without conditions leads nowhere, so the machine begins again with the first state.
    if (_current->_conditions.empty()) {
      _current = nullptr;
      return;
    }
    for (const auto& [target, condition] : _current->_conditions) {
      if (condition(Context)) {
        SwitchState(target);
        return;
      }
    }
  }

 private:
  StateSlot* Find(TIdentifier id) {
    const auto found = std::ranges::find(_states, id, [](const StateSlot& slot) { return slot._state->Id(); });
    return found == _states.end() ? nullptr : &*found;
  }

  Tools::Property<TIdentifier> _currentStateId;
  std::list<StateSlot> _states;
  StateSlot* _current = nullptr;
};

}  // namespace Zendrik::Game
