#pragma once

#include "Orvane.Tools/StateMachine/StateMachineRunners.h"

namespace Tools::StateMachine {

// Runs a state machine while this controller is active.
template <class TState, class... Subjects>
class StatMachineGroupController final : public IController {
 public:
  StatMachineGroupController(Subjects&... subjects, StateMachineModel<TState>& model,
                             const StateMachineDescription<TState, Subjects...>& description, SystemCollection& systems,
                             const Framework::INow& now)
      : _parameters(std::get<sizeof...(Subjects) - 1>(std::tie(subjects...))),
        _model(model),
        _description(description),
        _systems(systems),
        _now(now),
        _controller(subjects..., model, description) {}

  void Activate() override {
    _systems.Add(_system.emplace(_model, _description, _parameters, _now));
    _controller.Activate();
  }
  void Deactivate() override {
    const bool isRunning = _system && !_system->Removed();
    if (!isRunning) return;
    _system->Remove();  // instead of destroying it, for this may be called by its own Update
    _controller.Deactivate();
  }

 private:
  Parameters<Subjects...>& _parameters;
  StateMachineModel<TState>& _model;
  const StateMachineDescription<TState, Subjects...>& _description;
  SystemCollection& _systems;
  const Framework::INow& _now;
  std::optional<StateMachineSystem<TState, Subjects...>> _system;
  StateMachineController<TState, Subjects...> _controller;
};

}  // namespace Tools::StateMachine
