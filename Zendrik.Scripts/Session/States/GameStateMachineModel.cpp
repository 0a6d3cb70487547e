#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"

namespace Zendrik::Game {

const Services<GameStateMachineModel> services;

// Leaves the current state and enters the next one. The token belongs to whoever has asked for the switch. If the token
// is cancelled, the switch stops before the next step.
Awaiter<> GameStateMachineModel::SwitchState(IState& nextState, CancellationToken token, bool preloadNextStateScene) {
  if (_switch) {
    Engine::Logger::LogWarning("[GameStateMachineModel]: Try to switch to " + nextState.Name() +
                                   " when current switch operation is in pending status! Discard switch state request!",
                               "client");
    co_return;
  }
  if (&nextState == _state) {
    throw Framework::InvalidOperationError("Attempting to switch to the same state: " + nextState.Name());
  }

  // _switch is set while a switch is under way. Pending clears it when this function ends, even by an error. But if
  // EndSession has cancelled this switch, Pending leaves _switch as it is, because another switch may have set it by
  // now.
  struct Pending {
    std::optional<Framework::CancellationSource>& Switch;
    CancellationToken SessionEnded;

    ~Pending() {
      if (!SessionEnded.IsCancelled()) Switch.reset();
    }
  };
  const Pending pending{_switch, _switch.emplace().Token()};
  IState* const previous = _state;

  ISceneProvider* const nextScene = nextState.AnySceneProvider();
  if (preloadNextStateScene && nextScene) {
    if (!nextScene->IsSceneLoaded().Value()) co_await Framework::OrCancelled(nextScene->Load(), pending.SessionEnded);
    if (token.IsCancelled()) co_return;
  }

  // Each of these steps calls other code, which may end the session. So after each step, ThrowIfCancelled ends the
  // switch if the session has ended.
  OnBeforeEnterState.Raise(previous, nextState);
  pending.SessionEnded.ThrowIfCancelled();
  if (previous) previous->Exit(nextState);
  pending.SessionEnded.ThrowIfCancelled();
  if (token.IsCancelled()) co_return;

  _state = &nextState;
  co_await Framework::OrCancelled(nextState.Enter(), pending.SessionEnded);
  pending.SessionEnded.ThrowIfCancelled();
  OnGameStateChange.Raise(previous, nextState);
}

// Called when the session ends. Calls off a switch that is under way, and leaves the current state.
void GameStateMachineModel::EndSession(EmptyState& emptyState) {
  // _switch is emptied before it is cancelled. As long as it is set, SwitchState refuses all other switches, and so
  // would refuse the one below.
  std::optional<Framework::CancellationSource> interrupted = std::exchange(_switch, std::nullopt);
  if (interrupted) interrupted->Cancel();

  // To leave the current state, switch to the EmptyState. It has nothing to load, so the player is there at once.
  const bool isInState = _state && !_state->Is<EmptyState>();
  if (isInState) Framework::Forget(SwitchState(emptyState));

  // `emptyState` will be destroyed with the session, but this model won't. So it goes on with an empty state of its
  // own.
  _state = &_betweenSessions;
  FreezeCounters(false);  // the cancelled switch may have frozen the counters on the screen
}

}  // namespace Zendrik::Game
