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

// Called in each frame. Calls the services that work in this state, while it is the current one.
void StateControllerBase::ScopeTick() {
  // If the state was entered before this scope had started, its services are activated now, and get their first tick in
  // the next frame.
  // ScopeLateTick, which comes later in this frame, skips them too if _isScheduledTransition is true.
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

// Called before the game state changes from `previous` to `next`. Deactivates the services if their state is left.
void StateControllerBase::OnBeforeEnterState(IState* previous, IState& next) {
  _scheduled = nullptr;  // a state that was entered before this scope had started is no longer the current one
  const bool isLeft = previous && previous->Is(_state);
  if (!isLeft) return;

  // While `Flag` is true, the counters on the screen keep their values. `Flag` is true during a switch, until the
  // services of the next state are active. The EmptyState has no services, so nobody would set `Flag` back to false.
  if (!next.Is<EmptyState>()) _model.Flag.SetValue(true);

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

    // The ZendrikStateMachine listens to this event, and takes the player to another state.
    co_return _model.OnActivationFailed.Raise(next, std::current_exception());
  }

  // From now on, ScopeTick calls the services in each frame.
  _isActive = true;
  next.SetActivatablesComplete(true);

  // OnBeforeEnterState has set Flag, so that the counters on the screen keep their values during the switch. From now
  // on, they follow the player's state again.
  _model.Flag.SetValue(false);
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
