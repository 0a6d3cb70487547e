#include "Zendrik.Scripts/Session/States/StateController.h"

#include "Engine/Log/Logger.h"

namespace Zendrik::Game {

StateControllerBase::StateControllerBase(Engine::ServiceKey state, GameStateMachineModel& model)
    : _state(state),
      _model(model),
      _changed(model.OnGameStateChange.Listen(Framework::On<&StateControllerBase::OnGameStateChangedScheduled>(this))) {
}

// Called when the player comes to a game state, such as the board, and this controller hasn't started yet. Notes the
// state in `_scheduled`, so that the first ScopeTick can activate the services that work in this state.
void StateControllerBase::OnGameStateChangedScheduled(IState*, IState& next) {
  // Only one state can wait in `_scheduled`. So it is an error if the player comes to a second one before this
  // controller has started. Only the EmptyState is allowed, because the session can end at any time.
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

// Called in each frame. Some services work only in one game state, such as on the board. Calls these services while the
// player is there.
void StateControllerBase::ScopeTick() {
  // If the player came to the state before this controller had started, the state is noted in `_scheduled`, and its
  // services aren't active yet. Activate them in this frame, and call their StateTick from the next frame on.
  _isScheduledTransition = _scheduled != nullptr;  // if true, ScopeLateTick doesn't call them in this frame either
  if (_isScheduledTransition) {
    ActivateScheduled();
    return;
  }

  for (Hooks::StateTickable* tickable : _tickables) {
    // _isActive is false if the player isn't in this state. One of the services may just have taken the player away.
    if (_isActive) tickable->StateTick();
  }
}

// Called in the first frame if the player came to a game state before this controller had started. If the player is
// still in this state, activates its services now.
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

// Called before the player goes from the game state `previous` to `next`. If the services of this controller work in
// `previous`, deactivates them.
void StateControllerBase::OnBeforeEnterState(IState* previous, IState& next) {
  // If `_scheduled` is set, the next ScopeTick would activate the services of this state. But the player leaves it now.
  _scheduled = nullptr;

  const bool isOurStateLeft = previous && previous->Is(_state);
  if (!isOurStateLeft) return;

  // The counters on the screen, such as the energy, stand still until the services of the next state are active. With
  // the EmptyState, which has no services, that would be for ever.
  if (!next.Is<EmptyState>()) _model.FreezeCounters(true);
  DeactivateServices();
  previous->SetActivatablesComplete(false);  // tells others that the services of this state aren't active
}

// Called when the player leaves the state in which these services work, such as the board.
void StateControllerBase::DeactivateServices() {
  _isActive = false;
  _activation.Cancel();  // some services may still be in the middle of their activation
  for (Hooks::StateActivatable* activatable : _activatables) activatable->StateDeactivate();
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

  _isActive = true;                    // from now on, ScopeTick calls the services in each frame
  next.SetActivatablesComplete(true);  // tells others that the services of this state are active

  // While the player changes from one state to another, the numbers on the screen, such as the energy, stand still.
  // From now on, they change again.
  _model.FreezeCounters(false);
}

// Called when a service of the game state `state` has thrown an error while it was activated. If the player is still in
// this state, lets the ZendrikStateMachine take them to another one.
void StateControllerBase::OnServiceFailed(const IState& state, bool wasStateLeft, const std::exception_ptr& error) {
  if (wasStateLeft) {
    // The player has already gone to another state, and can play on there. So the error is only logged.
    Engine::Logger::LogError("A state that was left has failed: " + Framework::Describe(error));
  } else {
    // The player is still in this state, which doesn't work. The ZendrikStateMachine listens to this event, and takes
    // them to another state.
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

// Called when the state is left. Closes its screens, except those that a lesson keeps as they are (`_filter`).
void StateUIPopupActivatorBase::StateDeactivate() {
  for (Hooks::StateDeActivatePopUp* popup : _deactivated) {
    const bool isAllowed = !_filter || _filter->CanHandle(typeid(*popup));
    if (isAllowed) popup->OnDeactivate();
  }
}

}  // namespace Zendrik::Game
