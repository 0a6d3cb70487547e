#include "Zendrik.Scripts/Session/States/StateController.h"

#include "Engine/Log/Logger.h"

namespace Zendrik::Game {

StateControllerBase::StateControllerBase(Engine::ServiceKey state, GameStateMachineModel& model)
    : _state(state),
      _model(model),
      _changed(model.OnGameStateChange.Listen(Framework::On<&StateControllerBase::OnGameStateChangedScheduled>(this))) {
}

// Called when a state is entered before this scope has started. Only remembers the state: ScopeTick activates its
// services.
void StateControllerBase::OnGameStateChangedScheduled(IState*, IState& next) {
  // No more than one switch is expected before the start. Only the switch to the EmptyState can always come, because
  // the session may end at any time.
  if (_scheduled && !next.Is<EmptyState>()) {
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

// Calls the services that work in this state, while it is the current one.
void StateControllerBase::ScopeTick() {
  // If the state was entered before this scope had started, its services are activated now, and get their first tick in
  // the next frame.
  IState* const scheduled = std::exchange(_scheduled, nullptr);
  _isScheduledTransition = scheduled != nullptr;
  if (_isScheduledTransition) {
    const bool isStillCurrent = scheduled == _model.State();
    if (isStillCurrent) Framework::Forget(ActivateState(*scheduled));
    return;
  }

  // One of the services may leave the state. The remaining ones aren't called then.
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

// Deactivates the services if their state is being left.
void StateControllerBase::OnBeforeEnterState(IState* previous, IState& next) {
  _scheduled = nullptr;
  const bool isLeft = previous && previous->Is(_state);
  if (!isLeft) return;

  // Flag stays true until the services of the next state are active. The EmptyState has no services, so it doesn't set
  // the flag.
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

// Activates the services one after the other if `next` is the state that they work in.
Awaiter<> StateControllerBase::ActivateState(IState& next) {
  if (!next.Is(_state)) co_return;

  _activation = {};  // cancelled when the state is left
  const CancellationToken token = _activation.Token();
  try {
    for (Hooks::StateActivatable* activatable : _activatables) {
      co_await activatable->StateActivateAsync(token);
      if (token.IsCancelled()) co_return;
    }
  } catch (const Framework::CancelledError&) {
    throw;
  } catch (...) {
    // If the state has already been left, the error harms nobody. So it is logged only as a text: an exception in the
    // log would stop the game.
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

// Opens all screens that belong to the state, except those that the filter refuses.
Awaiter<> StateUIPopupActivatorBase::StateActivateAsync(CancellationToken token) {
  for (Hooks::StateActivatePopUp* popup : _activated) {
    const bool isAllowed = !_filter || _filter->CanHandle(typeid(*popup));
    if (isAllowed) popup->OnActivateState(token);
  }
  co_return;
}

// Closes the screens again, except those that the filter refuses.
void StateUIPopupActivatorBase::StateDeactivate() {
  for (Hooks::StateDeActivatePopUp* popup : _deactivated) {
    const bool isAllowed = !_filter || _filter->CanHandle(typeid(*popup));
    if (isAllowed) popup->OnDeactivate();
  }
}

}  // namespace Zendrik::Game
