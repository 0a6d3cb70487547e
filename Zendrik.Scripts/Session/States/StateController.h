#pragma once

#include <vector>

#include "Zendrik.Scripts/Session/Scopes/Installer.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

// Calls the services that work only in one game state, such as on the board (see StateHooks.h). A scope with such
// services gets a StateController by its installer:
//
//   const StateInstaller<PathInstaller, PathState> pathInstaller({{"DiceRollController"}, ...});
namespace Zendrik::Game {

// If the state is entered before the scope has started, its services are activated after the start.
class StateControllerBase : public virtual Hooks::ScopeStarter,
                            public virtual Hooks::ScopeTickable,
                            public virtual Hooks::ScopeLateTickable,
                            public IDisposable {
 public:
  Awaiter<> ScopeStartAsync(CancellationToken token) override;
  void ScopeTick() override;
  void ScopeLateTick() override;
  // The services aren't deactivated here, because that happens when the player leaves the state.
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
  void ActivateScheduled();
  Awaiter<> ActivateState(IState& next);
  void DeactivateServices();
  void OnServiceFailed(const IState& state, bool wasStateLeft, const std::exception_ptr& error);

  const Engine::ServiceKey _state;
  GameStateMachineModel& _model;
  Framework::Subscription _beforeEnter, _changed;
  Framework::CancellationSource _activation;
  IState* _scheduled = nullptr;  // the state that was entered before the scope had started
  bool _isActive = false;
  // True in the frame in which ScopeTick activates the services of the `_scheduled` state.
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

// Opens the screens that belong to a game state when the player comes there, and closes them when the player leaves.
class StateUIPopupActivatorBase : public virtual Hooks::StateActivatable {
 public:
  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override;

 protected:
  const IUIStatePopupFilter* _filter = nullptr;
  std::vector<Hooks::StateActivatePopUp*> _activated;
  std::vector<Hooks::StateDeActivatePopUp*> _deactivated;
};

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
    builder.Add<StateUIPopupActivator<TState>>();  // the last one, because screens open after all services are active
  }
};

}  // namespace Zendrik::Game
