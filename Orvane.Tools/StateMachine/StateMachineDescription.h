#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <tuple>
#include <utility>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Tools/Awaiting/AwaitComponent.h"
#include "Orvane.Tools/Controllers/Controllers.h"

// Describes a state machine: which states there are, what each of them does, and when one follows another.
//
//   StateMachineDescription<PeerState, Context, PeerModel, const Parameters> peer;
//   peer.AddAnyStateCondition(PeerState::Disabled, [](const Parameters& p) { return !p.IsActive(); });
//   peer.AddState(PeerState::Connecting)
//       .SetBehaviour<ConnectBehavior>()
//       .AddCondition(PeerState::Authorizing, [](const Parameters& p) { return p.HasConnection(); });
//
// Here, the machine goes from Connecting to Authorizing as soon as there is a connection. From any state, it goes to
// Disabled when it is no longer active.
//
// The types after PeerState are the machine's Subjects: the objects that its states work with. The last one is what the
// conditions read, also called its Parameters.
namespace Tools::StateMachine {

// What a state machine does while it is in a certain state.
template <class... Subjects>
class BaseBehavior {
 public:
  virtual ~BaseBehavior() = default;

  // The controllers are active for as long as the machine is in the state.
  virtual Controllers CreateControllers(Subjects&...) { return {}; }
  virtual void OnExit(Subjects&...) {}
  // Runs when the machine enters the state. The coroutine has to use `waiter` for everything that it waits for. When
  // the machine leaves the state, it ends this coroutine and its wait.
  virtual Framework::Awaiter<> RunAsync(Subjects&... subjects, AwaitComponent& waiter) = 0;
};

// The type of the object that the machine's conditions read.
template <class... Subjects>
using Parameters = std::tuple_element_t<sizeof...(Subjects) - 1, std::tuple<Subjects...>>;

// A list of conditions, and the state that each of them leads to.
template <class TState, class TParameters>
class Transitions {
 public:
  using Condition = std::function<bool(TParameters&)>;

  void Add(TState to, Condition condition) { _transitions.emplace_back(to, std::move(condition)); }
  std::optional<TState> Find(TParameters& parameters) const {
    for (const auto& [to, condition] : _transitions) {
      if (condition(parameters)) return to;
    }
    return std::nullopt;
  }

 private:
  std::vector<std::pair<TState, Condition>> _transitions;
};

// One state: what it does, and which states can follow it.
template <class TState, class... Subjects>
class StateDescription {
 public:
  using TParameters = Parameters<Subjects...>;
  using Condition = typename Transitions<TState, TParameters>::Condition;

  // If several conditions are true, the machine follows the one that was added first.
  StateDescription& AddCondition(TState to, Condition condition) {
    _conditions.Add(to, std::move(condition));
    return *this;
  }
  // Lets the machine go to the state `to` after `timeout` milliseconds, if no condition is true before. -1 means never.
  StateDescription& SetExitTime(TState to, std::int64_t timeout) {
    if (_exit) throw Framework::ArgumentError("already has timeout");
    if (timeout != -1) _exit = {to, timeout};
    return *this;
  }
  template <class Behaviour>
  StateDescription& SetBehaviour() {
    return SetBehaviour(std::make_unique<Behaviour>());
  }
  StateDescription& SetBehaviour(std::unique_ptr<BaseBehavior<Subjects...>> behavior) {
    if (_behavior) throw Framework::ArgumentError("Behavior is already set. Can be only one behavior");
    _behavior = std::move(behavior);
    return *this;
  }

  // Null if the machine does nothing in this state.
  BaseBehavior<Subjects...>* Behavior() const { return _behavior.get(); }
  // Returns nothing if the machine stays. `elapsed` is how long it has been in this state, in milliseconds.
  std::optional<TState> TryGetNext(TParameters& parameters, std::int64_t elapsed) const {
    if (const std::optional<TState> next = _conditions.Find(parameters)) return next;
    const bool isTimeOver = _exit && elapsed >= _exit->Timeout;
    if (isTimeOver) return _exit->To;
    return std::nullopt;
  }

 private:
  struct Exit {
    TState To;
    std::int64_t Timeout;
  };

  std::unique_ptr<BaseBehavior<Subjects...>> _behavior;
  Transitions<TState, TParameters> _conditions;
  std::optional<Exit> _exit;
};

template <class TState, class... Subjects>
class StateMachineDescription {
 public:
  using State = StateDescription<TState, Subjects...>;
  using TParameters = typename State::TParameters;

  // All states that the machine can reach have to be added. Throws a DuplicateKeyError if the state was added before.
  State& AddState(TState state) {
    const auto [added, isNew] = _states.try_emplace(state);
    if (!isNew) throw Framework::DuplicateKeyError();
    return added->second;
  }
  // These conditions are checked before those of the current state.
  void AddAnyStateCondition(TState to, typename State::Condition condition) { _anyState.Add(to, std::move(condition)); }

  const State& GetState(TState state) const {
    const auto found = _states.find(state);
    if (found == _states.end()) throw Framework::KeyNotFoundError();
    return found->second;
  }
  // Returns nothing if the machine stays. `elapsed` is how long it has been in the current state, in milliseconds.
  std::optional<TState> TryGetNext(TParameters& parameters, TState current, std::int64_t elapsed) const {
    if (const std::optional<TState> next = _anyState.Find(parameters)) return next;
    return GetState(current).TryGetNext(parameters, elapsed);
  }

 private:
  Transitions<TState, TParameters> _anyState;
  std::map<TState, State> _states;
};

}  // namespace Tools::StateMachine
