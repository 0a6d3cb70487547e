#pragma once

#include <vector>

#include "Zendrik.Scripts/Session/Scopes/Installer.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

// What calls the hooks of a state, and the installer that puts it around a table:
//
//   const StateInstaller<PathInstaller, PathState> pathInstaller({{"DiceRollController"}, ...});
namespace Zendrik::Game {

class StateControllerBase : public virtual Hooks::ScopeStarter,
                            public virtual Hooks::ScopeTickable,
                            public virtual Hooks::ScopeLateTickable,
                            public IDisposable {
 public:
  Awaiter<> ScopeStartAsync(CancellationToken token) override;
  void ScopeTick() override;
  void ScopeLateTick() override;
  // Deactivates nothing: that is for leaving the state.
  void Dispose() override;

 protected:
  StateControllerBase(Engine::ServiceKey state, GameStateMachineModel& model);

  std::vector<Hooks::StateActivatable*> _activatables;
  std::vector<Hooks::StateTickable*> _tickables;
  std::vector<Hooks::StateLateTickable*> _lateTickables;

 private:
  void OnGameStateChangedScheduled(IState* previous, IState& next);
  void OnBeforeEnterState(IState* previous, IState& next);
  void OnGameStateChanged(IState* previous, IState& next);
  Awaiter<> ActivateState(IState& next);

  const Engine::ServiceKey _state;
  GameStateMachineModel& _model;
  Framework::Subscription _beforeEnter, _changed;
  Framework::CancellationSource _activation;
  IState* _scheduled = nullptr;  // entered before the scope had started
  bool _isActive = false;
  bool _isScheduledTransition = false;
};

template <class TInstaller, class TState>
class StateController final : public StateControllerBase,
                              public IScopeStarter<TInstaller>,
                              public IScopeTickable<TInstaller>,
                              public IScopeLateTickable<TInstaller> {
 public:
  StateController(All<IStateActivatable<TState>> activatables, All<IStateTickable<TState>> tickables,
                  All<IStateLateTickable<TState>> lateTickables, GameStateMachineModel& model)
      : StateControllerBase(Engine::KeyOf<TState>(), model) {
    _activatables = Hooks::Untagged<Hooks::StateActivatable>(activatables);
    _tickables = Hooks::Untagged<Hooks::StateTickable>(tickables);
    _lateTickables = Hooks::Untagged<Hooks::StateLateTickable>(lateTickables);
  }
};

class StateUIPopupActivatorBase : public virtual Hooks::StateActivatable {
 public:
  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override;

 protected:
  const IUIStatePopupFilter* _filter = nullptr;
  std::vector<Hooks::StateActivatePopUp*> _activated;
  std::vector<Hooks::StateDeActivatePopUp*> _deactivated;
};

// Opens and closes the screens that belong to a state.
template <class TState>
class StateUIPopupActivator final : public StateUIPopupActivatorBase, public IStateActivatable<TState> {
 public:
  StateUIPopupActivator(All<IStateActivatePopUpUIHandler<TState>> activated,
                        All<IStateDeActivatePopUpUIHandler<TState>> deactivated, const IUIStatePopupFilter* filter) {
    _filter = filter;
    _activated = Hooks::Untagged<Hooks::StateActivatePopUp>(activated);
    _deactivated = Hooks::Untagged<Hooks::StateDeActivatePopUp>(deactivated);
  }
};

template <class TInstaller, class TState>
class StateInstaller final : public Installer<TInstaller> {
 public:
  using Installer<TInstaller>::Installer;

  void Install(Engine::ScopeBuilder& builder) const override {
    builder.Add<StateController<TInstaller, TState>>();
    BaseInstaller::Install(builder);
    builder.Add<StateUIPopupActivator<TState>>();
  }
};

}  // namespace Zendrik::Game
