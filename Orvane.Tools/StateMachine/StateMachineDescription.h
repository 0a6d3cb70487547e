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

// What a condition-driven state machine is made of: its states, what each does, and when one follows another.
//
//   StateMachineDescription<PeerState, Context, PeerModel, const Parameters> peer;
//   peer.AddAnyStateCondition(PeerState::Disabled, [](const Parameters& p) { return !p.IsActive(); });
//   peer.AddState(PeerState::Connecting)
//       .SetBehaviour<ConnectBehavior>()
//       .AddCondition(PeerState::Authorizing, [](const Parameters& p) { return p.HasConnection(); });
//
// Subjects are the objects that the states work on, for all types of a machine the same: a context, a model, where the
// machine has one a container, and last the parameters that the conditions read.
namespace Tools::StateMachine {

// What a state does while it is current.
template <class... Subjects>
class BaseBehavior {
 public:
  virtual ~BaseBehavior() = default;

  // They live as long as the state is current.
  virtual Controllers CreateControllers(Subjects&...) { return {}; }
  virtual void OnExit(Subjects&...) {}
  // Ends when the state is left. All its waits go through the component.
  virtual Framework::Awaiter<> RunAsync(Subjects&... subjects, AwaitComponent& waiter) = 0;
};

template <class... Subjects>
using Parameters = std::tuple_element_t<sizeof...(Subjects) - 1, std::tuple<Subjects...>>;

// Conditions in the order of their addition, and the state that each leads to.
template <class TState, class TParameters>
class Transitions {
 public:
  using Condition = std::function<bool(TParameters&)>;

  void Add(TState to, Condition condition) { _transitions.emplace_back(to, std::move(condition)); }
  // Where the first one leads that holds.
  std::optional<TState> Find(TParameters& parameters) const {
    for (const auto& [to, condition] : _transitions) {
      if (condition(parameters)) return to;
    }
    return std::nullopt;
  }

 private:
  std::vector<std::pair<TState, Condition>> _transitions;
};

template <class TState, class... Subjects>
class StateDescription {
 public:
  using TParameters = Parameters<Subjects...>;
  using Condition = typename Transitions<TState, TParameters>::Condition;

  StateDescription& AddCondition(TState to, Condition condition) {
    _conditions.Add(to, std::move(condition));
    return *this;
  }
  // Where the state leads by itself after so many milliseconds, if none of its conditions holds before; -1 is never.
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

  // Null for a state that does nothing.
  BaseBehavior<Subjects...>* Behavior() const { return _behavior.get(); }
  std::optional<TState> TryGetNext(TParameters& parameters, std::int64_t elapsed) const {
    const std::optional<TState> next = _conditions.Find(parameters);
    return next || !_exit || elapsed < _exit->Timeout ? next : _exit->To;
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

  // Every state that the machine can reach has to be added.
  State& AddState(TState state) {
    const auto [added, isNew] = _states.try_emplace(state);
    if (!isNew) throw Framework::DuplicateKeyError();
    return added->second;
  }
  // Comes before the conditions of the current state.
  void AddAnyStateCondition(TState to, typename State::Condition condition) { _anyState.Add(to, std::move(condition)); }

  const State& GetState(TState state) const {
    const auto found = _states.find(state);
    if (found == _states.end()) throw Framework::KeyNotFoundError();
    return found->second;
  }
  // What follows the current state after so many milliseconds, if anything does.
  std::optional<TState> TryGetNext(TParameters& parameters, TState current, std::int64_t elapsed) const {
    const std::optional<TState> next = _anyState.Find(parameters);
    return next ? next : GetState(current).TryGetNext(parameters, elapsed);
  }

 private:
  Transitions<TState, TParameters> _anyState;
  std::map<TState, State> _states;
};

}  // namespace Tools::StateMachine
