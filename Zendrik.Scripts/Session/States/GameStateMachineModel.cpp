#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"

namespace Zendrik::Game {

const Services<GameStateMachineModel> services;

// Marks that a switch is under way. As long as this object exists, `_switch` is set, and no other switch can begin.
class GameStateMachineModel::Switching {
 public:
  explicit Switching(std::optional<Framework::CancellationSource>& mark)
      : _mark(mark), _sessionEnded(mark.emplace().Token()) {}
  Switching(const Switching&) = delete;
  Switching& operator=(const Switching&) = delete;
  ~Switching() {
    // EndSession has removed the mark itself. There may be a new one by now, which belongs to another switch.
    if (!_sessionEnded.IsCancelled()) _mark.reset();
  }

  // Returns the token that EndSession cancels.
  const CancellationToken& SessionEnded() const { return _sessionEnded; }

 private:
  std::optional<Framework::CancellationSource>& _mark;
  const CancellationToken _sessionEnded;
};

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

  const Switching switching(_switch);  // until this function ends, no other switch can begin
  const CancellationToken& sessionEnded = switching.SessionEnded();
  IState* const previous = _state;

  // If the caller wants it, load the next scene first. The player stays in the current state meanwhile.
  ISceneProvider* const nextScene = nextState.AnySceneProvider();
  if (preloadNextStateScene && nextScene) {
    if (!nextScene->IsSceneLoaded().Value()) co_await Framework::OrCancelled(nextScene->Load(), sessionEnded);
    if (token.IsCancelled()) co_return;
  }

  // Each of these steps calls other code, which may end the session. So after each step, ThrowIfCancelled ends the
  // switch if the session has ended.
  OnBeforeEnterState.Raise(previous, nextState);
  sessionEnded.ThrowIfCancelled();
  if (previous) previous->Exit(nextState);
  sessionEnded.ThrowIfCancelled();
  if (token.IsCancelled()) co_return;

  _state = &nextState;
  co_await Framework::OrCancelled(nextState.Enter(), sessionEnded);
  sessionEnded.ThrowIfCancelled();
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
