#include "Zendrik.Scripts/Session/States/StateController.h"

#include "Engine/Log/Logger.h"

namespace Zendrik::Game {

StateControllerBase::StateControllerBase(Engine::ServiceKey state, GameStateMachineModel& model)
    : _state(state),
      _model(model),
      _changed(model.OnGameStateChange.Listen(Framework::On<&StateControllerBase::OnGameStateChangedScheduled>(this))) {
}

// Called if the player comes to a state before this controller has started. Its services can't be activated yet. The
// first ScopeTick after the start does this, and resets `_scheduled`.
void StateControllerBase::OnGameStateChangedScheduled(IState*, IState& next) {
  // Only one state can wait for the start of this controller, so a second one means a mistake in the program. The
  // EmptyState is no mistake, because the session can end at any time.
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

// Calls the services that work only in one game state, such as on the board, in each frame.
void StateControllerBase::ScopeTick() {
  // `_scheduled` is the state that the player came to before this controller had started. Its services are activated in
  // this frame, and called from the next one on.
  _isScheduledTransition = _scheduled != nullptr;  // if true, ScopeLateTick skips this frame too
  if (_isScheduledTransition) {
    ActivateScheduled();
    return;
  }

  for (Hooks::StateTickable* tickable : _tickables) {
    // One of the services may just have taken the player away from this state.
    if (_isActive) tickable->StateTick();
  }
}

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

void StateControllerBase::OnBeforeEnterState(IState* previous, IState& next) {
  // The next ScopeTick would activate the services of the `_scheduled` state, but the player leaves this state now.
  _scheduled = nullptr;

  const bool isOurStateLeft = previous && previous->Is(_state);
  if (!isOurStateLeft) return;

  // The counters on the screen, such as the energy, keep their old values until the services of the next state are
  // active and can show what has changed. The EmptyState has no services, so the counters would stand still for ever.
  if (!next.Is<EmptyState>()) _model.FreezeCounters(true);
  DeactivateServices();
  previous->SetActivatablesComplete(false);  // tells others that the services of this state aren't active
}

void StateControllerBase::DeactivateServices() {
  _isActive = false;
  _activation.Cancel();  // some services may still be in the middle of their activation
  for (Hooks::StateActivatable* activatable : _activatables) activatable->StateDeactivate();
}

void StateControllerBase::OnGameStateChanged(IState*, IState& next) {
  _scheduled = nullptr;
  Framework::Forget(ActivateState(next));
}

Awaiter<> StateControllerBase::ActivateState(IState& next) {
  if (!next.Is(_state)) co_return;  // these services work in another state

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

  _isActive = true;                    // from now on, ScopeTick calls the services in each frame
  next.SetActivatablesComplete(true);  // tells others that the services of this state are active

  // During a switch, the numbers on the screen, such as the energy, stand still.
  _model.FreezeCounters(false);
}

void StateControllerBase::OnServiceFailed(const IState& state, bool wasStateLeft, const std::exception_ptr& error) {
  if (wasStateLeft) {
    // The player has already gone to another state, and can play on there.
    Engine::Logger::LogError("A state that was left has failed: " + Framework::Describe(error));
  } else {
    // The ZendrikStateMachine listens to this event, and takes the player to another state.
    _model.OnActivationFailed.Raise(state, error);
  }
}

// Opens the screens that belong to the game state. By `_filter`, a lesson can keep them closed.
Awaiter<> StateUIPopupActivatorBase::StateActivateAsync(CancellationToken token) {
  for (Hooks::StateActivatePopUp* popup : _activated) {
    const bool isAllowed = !_filter || _filter->CanHandle(typeid(*popup));
    if (isAllowed) popup->OnActivateState(token);
  }
  co_return;
}

// Closes the screens that belong to the game state. By `_filter`, a lesson can keep them open.
void StateUIPopupActivatorBase::StateDeactivate() {
  for (Hooks::StateDeActivatePopUp* popup : _deactivated) {
    const bool isAllowed = !_filter || _filter->CanHandle(typeid(*popup));
    if (isAllowed) popup->OnDeactivate();
  }
}

}  // namespace Zendrik::Game
