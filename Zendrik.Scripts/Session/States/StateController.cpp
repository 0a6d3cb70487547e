#include "Zendrik.Scripts/Session/States/StateController.h"

#include "Engine/Log/Logger.h"

namespace Zendrik::Game {

StateControllerBase::StateControllerBase(Engine::ServiceKey state, GameStateMachineModel& model)
    : _state(state),
      _model(model),
      _changed(model.OnGameStateChange.Listen(Framework::On<&StateControllerBase::OnGameStateChangedScheduled>(this))) {
}

void StateControllerBase::OnGameStateChangedScheduled(IState*, IState& next) {
  // The session may end at any moment.
  if (_scheduled && !next.Is<EmptyState>()) {
    throw Framework::InvalidOperationError("StateController received duplicate event OnGameStateChangedScheduled");
  }
  _scheduled = &next;
}

Awaiter<> StateControllerBase::ScopeStartAsync(CancellationToken) {
  _beforeEnter = _model.OnBeforeEnterState.Listen(Framework::On<&StateControllerBase::OnBeforeEnterState>(this));
  _changed = _model.OnGameStateChange.Listen(Framework::On<&StateControllerBase::OnGameStateChanged>(this));
  return Framework::ToAsync();
}

void StateControllerBase::ScopeTick() {
  IState* const scheduled = std::exchange(_scheduled, nullptr);
  _isScheduledTransition = scheduled != nullptr;
  if (scheduled) {
    if (scheduled == _model.State()) Framework::Forget(ActivateState(*scheduled));
    return;
  }
  for (Hooks::StateTickable* tickable : _tickables) {
    if (_isActive) tickable->StateTick();
  }
}

void StateControllerBase::ScopeLateTick() {
  if (_isScheduledTransition) return;
  for (Hooks::StateLateTickable* tickable : _lateTickables) {
    if (_isActive) tickable->StateLateTick();
  }
}

void StateControllerBase::Dispose() {
  _beforeEnter = {};
  _changed = {};
  _isActive = false;
  _activation.Cancel();
}

void StateControllerBase::OnBeforeEnterState(IState* previous, IState& next) {
  _scheduled = nullptr;
  if (!previous || !previous->Is(_state)) return;
  if (!next.Is<EmptyState>()) _model.Flag.SetValue(true);
  _isActive = false;
  _activation.Cancel();
  for (Hooks::StateActivatable* activatable : _activatables) activatable->StateDeactivate();
  previous->SetActivatablesComplete(false);
}

void StateControllerBase::OnGameStateChanged(IState*, IState& next) {
  _scheduled = nullptr;
  Framework::Forget(ActivateState(next));
}

Awaiter<> StateControllerBase::ActivateState(IState& next) {
  if (!next.Is(_state)) co_return;
  _activation = {};
  const CancellationToken token = _activation.Token();
  try {
    for (Hooks::StateActivatable* activatable : _activatables) {
      co_await activatable->StateActivateAsync(token);
      if (token.IsCancelled()) co_return;
    }
  } catch (const Framework::CancelledError&) {
    throw;
  } catch (...) {
    // What fails once the state has been left disturbs nobody. An exception in the log would stop the player.
    if (token.IsCancelled()) {
      co_return Engine::Logger::LogError("A state that was left has failed: " +
                                         Framework::Describe(std::current_exception()));
    }
    co_return _model.OnActivationFailed.Raise(next, std::current_exception());
  }
  _isActive = true;
  next.SetActivatablesComplete(true);
  _model.Flag.SetValue(false);
}

Awaiter<> StateUIPopupActivatorBase::StateActivateAsync(CancellationToken token) {
  for (Hooks::StateActivatePopUp* popup : _activated) {
    if (!_filter || _filter->CanHandle(typeid(*popup))) popup->OnActivateState(token);
  }
  co_return;
}

void StateUIPopupActivatorBase::StateDeactivate() {
  for (Hooks::StateDeActivatePopUp* popup : _deactivated) {
    if (!_filter || _filter->CanHandle(typeid(*popup))) popup->OnDeactivate();
  }
}

}  // namespace Zendrik::Game
