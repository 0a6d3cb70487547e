#pragma once

#include <cstdint>
#include <optional>
#include <tuple>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Framework/Time/Now.h"
#include "Orvane.Tools/Controllers/Systems.h"
#include "Orvane.Tools/StateMachine/StateMachineDescription.h"
#include "Orvane.Tools/StateMachine/StateMachineModel.h"

// Two classes run a state machine. StateMachineSystem finds out when another state follows, and stores it in the model.
// StateMachineController notices that the model has changed, and does what the new state says.
namespace Tools::StateMachine {

// In each frame, the machine goes one state further at most.
template <class TState, class... Subjects>
class StateMachineSystem final : public SystemBase {
 public:
  StateMachineSystem(StateMachineModel<TState>& model, const StateMachineDescription<TState, Subjects...>& description,
                     Parameters<Subjects...>& parameters, const Framework::INow& now)
      : _model(model), _description(description), _parameters(parameters), _now(now) {}

  void Update(float) override {
    const std::int64_t now = Framework::ToInteger(_now.Get());
    const std::optional<TState> next =
        _description.TryGetNext(_parameters, _model.State().Value(), now - _model.StateStartTs());
    if (next) _model.SetState(*next, now);
  }

 private:
  StateMachineModel<TState>& _model;
  const StateMachineDescription<TState, Subjects...>& _description;
  Parameters<Subjects...>& _parameters;
  const Framework::INow& _now;
};

// When the model's state is changed, the machine leaves the old state and enters the new one before that call returns.
template <class TState, class... Subjects>
class StateMachineController final : public IController {
 public:
  StateMachineController(Subjects&... subjects, const StateMachineModel<TState>& model,
                         const StateMachineDescription<TState, Subjects...>& description)
      : _subjects(subjects...), _model(model), _description(description) {}

  void Activate() override {
    _changed = _model.State().Changed.Listen(Framework::On<&StateMachineController::OnStateChanged>(this));
    _forced = _model.StateWasForceSet().OnCall.Listen(Framework::On<&StateMachineController::OnForceSet>(this));
    Enter(_model.State().Value());
  }
  void Deactivate() override {
    _changed = {};  // first, for the state may set another one when it is left
    _forced = {};
    Leave(_model.State().Value());
  }

 private:
  void OnStateChanged(TState oldState, TState newState) {
    Leave(oldState);
    Enter(newState);
  }
  void OnForceSet(TState state) { OnStateChanged(state, state); }

  void Leave(TState state) {
    _waiter.Dispose();
    _work.Stop();
    _controllers.Deactivate();
    _controllers.Clear();
    if (auto* behavior = _description.GetState(state).Behavior()) {
      const auto exit = [behavior](Subjects&... subjects) { behavior->OnExit(subjects...); };
      std::apply(exit, _subjects);  // passes each of the subjects as an argument of its own
    }
  }
  void Enter(TState state) {
    auto* behavior = _description.GetState(state).Behavior();
    if (!behavior) return;  // the machine does nothing in this state

    const auto enter = [this, behavior](Subjects&... subjects) {
      _controllers.Create(behavior->CreateControllers(subjects...));
      _controllers.Activate();
      _work.Start(behavior->RunAsync(subjects..., _waiter));
    };
    std::apply(enter, _subjects);
  }

  std::tuple<Subjects&...> _subjects;
  const StateMachineModel<TState>& _model;
  const StateMachineDescription<TState, Subjects...>& _description;
  ControllersCollection _controllers;
  Framework::Subscription _changed;
  Framework::Subscription _forced;
  AwaitComponent _waiter;
  Framework::Tasks _work;
};

}  // namespace Tools::StateMachine
