#pragma once

#include <algorithm>
#include <functional>
#include <list>
#include <memory>
#include <vector>

#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// The modes of a camera, and the ways between them:
//
//   machine.RegisterState<FreeMove>(camera).RegisterCondition(Mode::Lock, [](Camera& of) { return of.IsBusy; });
//   machine.RegisterState<Lock>(camera).RegisterCondition(Mode::FreeMove);   // always
//
// A state that needs waiting for is left only once its tick has said that it is finished.
namespace Zendrik::Game {

class IScenarioStateMachine : public IProcessableObject {
 public:
  virtual void DoUpdate() = 0;
  bool IsCurrentProcess() const override { return false; }
  void SpeedUp() override {}

 protected:
  [[noreturn]] static void ThrowNotRegistered(int id);
};

// What the root of a scene also is if its camera has modes. The CameraScenarioController advances them.
struct CameraStateMachineHolder {
  std::unique_ptr<IScenarioStateMachine> CameraStateMachine;
};

// A service of the session for which those cameras stand still.
class ICameraScenarioBlocker {
 public:
  virtual ~ICameraScenarioBlocker() = default;
  virtual bool BlocksCameraScenario() const = 0;
};

template <class TIdentifier>
class ScenarioState : public IScenario {
 public:
  virtual TIdentifier Id() const = 0;
  bool NeedWait() const override { return true; }
};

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

  class StateSlot {
   public:
    // Targets are tried in the order in which they were first named. Without a condition the way is always open.
    StateSlot& RegisterCondition(TIdentifier target, Condition condition = [](TContext&) { return true; }) {
      const auto known = std::ranges::find(_conditions, target, &Way::first);
      const auto first = std::ranges::find_if(known, _conditions.end(), [&](Way& way) { return way.first != target; });
      _conditions.emplace(first, target, std::move(condition));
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

  // Changes after the new state has started.
  const Tools::Property<TIdentifier>& CurrentState() const { return _currentStateId; }
  // Null before the first, and for one update after a state that leads nowhere.
  ScenarioState<TIdentifier>* State() const { return _current ? _current->_state.get() : nullptr; }

  // The machine begins with the first. Of two states with one id the first stays.
  template <class TState, class... Arguments>
  StateSlot& RegisterState(Arguments&&... arguments) {
    auto state = std::make_unique<TState>(std::forward<Arguments>(arguments)...);
    if (StateSlot* const known = Find(state->Id())) return *known;
    _states.emplace_back()._state = std::move(state);
    return _states.back();
  }

  // The current state does not begin anew.
  void SwitchState(TIdentifier id) {
    StateSlot* const slot = Find(id);
    if (!slot) ThrowNotRegistered(static_cast<int>(id));
    if (std::exchange(_current, slot) == slot) return;
    slot->_state->Start();
    _currentStateId.SetValue(id);
  }

  void DoUpdate() override {
    if (!_current) return _states.empty() ? void() : SwitchState(_states.front()._state->Id());
    const bool needWait = State()->NeedWait();
    if (!State()->EvaluateTick() && needWait) return;
    if (_current->_conditions.empty()) return void(_current = nullptr);
    for (const auto& [target, holds] : _current->_conditions) {
      if (holds(Context)) return SwitchState(target);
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
