#include "Zendrik.Scripts/Session/States/StateController.h"

#include "Engine/Log/Logger.h"

namespace Zendrik::Game {

StateControllerBase::StateControllerBase(Engine::ServiceKey state, GameStateMachineModel& model)
    : _state(state),
      _model(model),
      _changed(model.OnGameStateChange.Listen(Framework::On<&StateControllerBase::OnGameStateChangedScheduled>(this))) {
}

// Called when the player comes to a state while this scope is still starting. Notes the state, so that the first
// ScopeTick can activate its services.
void StateControllerBase::OnGameStateChangedScheduled(IState*, IState& next) {
  // The player can't go on to a second state before the start. But the session may end, which leads to the EmptyState.
  const bool isSecondState = _scheduled && !next.Is<EmptyState>();
  if (isSecondState) {
    throw Framework::InvalidOperationError("StateController received duplicate event OnGameStateChangedScheduled");
  }
  _scheduled = &next;
}

// From now on, the services are activated as soon as their state is entered.
Awaiter<> StateControllerBase::ScopeStartAsync(CancellationToken) {
  _beforeEnter = _model.OnBeforeEnterState.Listen(Framework::On<&StateControllerBase::OnBeforeEnterState>(this));
  _changed = _model.OnGameStateChange.Listen(Framework::On<&StateControllerBase::OnGameStateChanged>(this));
  return Framework::ToAsync();
}

// Called in each frame. Calls the services that work in this state, while it is the current one.
void StateControllerBase::ScopeTick() {
  // If the player came to the state before this scope had started, the services are activated in this frame. They get
  // their first ticks in the next frame, so ScopeLateTick doesn't call them now either.
  _isScheduledTransition = _scheduled != nullptr;
  if (_isScheduledTransition) {
    ActivateScheduled();
    return;
  }

  // One of the services may leave the state. The remaining ones aren't called then.
  for (Hooks::StateTickable* tickable : _tickables) {
    if (_isActive) tickable->StateTick();
  }
}

// Activates the services of the state that OnGameStateChangedScheduled has noted, if the player is still there.
void StateControllerBase::ActivateScheduled() {
  IState* const entered = std::exchange(_scheduled, nullptr);
  const bool isStillThere = entered == _model.State();
  if (isStillThere) Framework::Forget(ActivateState(*entered));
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

// Called before the game state changes from `previous` to `next`. Deactivates the services if their state is left.
void StateControllerBase::OnBeforeEnterState(IState* previous, IState& next) {
  _scheduled = nullptr;  // the current state is left now, so ScopeTick must not activate it any more
  const bool isLeft = previous && previous->Is(_state);
  if (!isLeft) return;

  // The counters on the screen, such as the energy, keep their values until ActivateState has activated the services of
  // the next state. The EmptyState has no services, so the counters would stay frozen.
  if (!next.Is<EmptyState>()) _model.FreezeCounters(true);

  // Some services may still be in the middle of their activation. So the activation is cancelled first.
  _isActive = false;
  _activation.Cancel();
  for (Hooks::StateActivatable* activatable : _activatables) activatable->StateDeactivate();
  previous->SetActivatablesComplete(false);
}

void StateControllerBase::OnGameStateChanged(IState*, IState& next) {
  _scheduled = nullptr;
  Framework::Forget(ActivateState(next));
}

// Activates the services one after the other if `next` is the state that they work in.
Awaiter<> StateControllerBase::ActivateState(IState& next) {
  if (!next.Is(_state)) co_return;

  _activation = {};  // OnBeforeEnterState cancels it when the state is left
  const CancellationToken token = _activation.Token();
  try {
    for (Hooks::StateActivatable* activatable : _activatables) {
      co_await activatable->StateActivateAsync(token);
      if (token.IsCancelled()) co_return;
    }
  } catch (const Framework::CancelledError&) {
    throw;  // the activation was called off, which is no failure
  } catch (...) {
    co_return OnServiceFailed(next, /*wasStateLeft=*/token.IsCancelled(), std::current_exception());
  }

  _isActive = true;  // from now on, ScopeTick calls the services in each frame
  next.SetActivatablesComplete(true);
  _model.FreezeCounters(false);  // OnBeforeEnterState has frozen the counters on the screen
}

// Called when a service has thrown an error while it was activated.
void StateControllerBase::OnServiceFailed(const IState& state, bool wasStateLeft, const std::exception_ptr& error) {
  if (wasStateLeft) {
    // The player is somewhere else by now, so the error harms nobody. It is logged only as a text, because an exception
    // in the log would stop the game.
    Engine::Logger::LogError("A state that was left has failed: " + Framework::Describe(error));
  } else {
    // The ZendrikStateMachine listens to this event, and takes the player to another state.
    _model.OnActivationFailed.Raise(state, error);
  }
}

// Called when the state is entered. Opens all screens that belong to it, except those that the filter refuses: a lesson
// can keep screens closed.
Awaiter<> StateUIPopupActivatorBase::StateActivateAsync(CancellationToken token) {
  for (Hooks::StateActivatePopUp* popup : _activated) {
    const bool isAllowed = !_filter || _filter->CanHandle(typeid(*popup));
    if (isAllowed) popup->OnActivateState(token);
  }
  co_return;
}

// Called when the state is left. Closes its screens, except those that the filter refuses.
void StateUIPopupActivatorBase::StateDeactivate() {
  for (Hooks::StateDeActivatePopUp* popup : _deactivated) {
    const bool isAllowed = !_filter || _filter->CanHandle(typeid(*popup));
    if (isAllowed) popup->OnDeactivate();
  }
}

}  // namespace Zendrik::Game
