#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"

namespace Zendrik::Game {

const Services<GameStateMachineModel> services;

// As long as this object exists, `_switch` is set, and no other switch can begin.
class GameStateMachineModel::Switching {
 public:
  explicit Switching(std::optional<Framework::CancellationSource>& mark)
      : _mark(mark), _sessionEnded(mark.emplace().Token()) {}
  Switching(const Switching&) = delete;
  Switching& operator=(const Switching&) = delete;
  ~Switching() {
    // If the session has ended, EndSession has already reset `_mark`, and the next switch may have set it again.
    if (!_sessionEnded.IsCancelled()) _mark.reset();
  }

  const CancellationToken& SessionEnded() const { return _sessionEnded; }

 private:
  std::optional<Framework::CancellationSource>& _mark;
  const CancellationToken _sessionEnded;
};

// The caller can cancel `token`, and then the switch just ends early. If the session ends (`sessionEnded`), all states
// are destroyed, and the caller gets a CancelledError.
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

  // `switching` keeps `_switch` set until this function ends, so that no other switch can begin. EndSession cancels
  // `_switch`, and `sessionEnded` tells this.
  const Switching switching(_switch);
  const CancellationToken& sessionEnded = switching.SessionEnded();
  IState* const previous = _state;

  ISceneProvider* const nextScene = nextState.AnySceneProvider();
  if (preloadNextStateScene && nextScene) {
    if (!nextScene->IsSceneLoaded().Value()) co_await Framework::OrCancelled(nextScene->Load(), sessionEnded);
    if (token.IsCancelled()) co_return;  // the player stays in the current state
  }

  // Somebody who is told of the switch by Leave may cancel it. The previous state then stays the current one, although
  // it has been left. So they have to begin another switch as soon as this function has ended.
  Leave(previous, nextState, sessionEnded);
  if (token.IsCancelled()) co_return;

  _state = &nextState;
  co_await Framework::OrCancelled(nextState.Enter(), sessionEnded);
  sessionEnded.ThrowIfCancelled();  // Enter itself may have ended the session
  OnGameStateChange.Raise(previous, nextState);
}

// Each of the functions that are called here may end the session.
void GameStateMachineModel::Leave(IState* previous, IState& next, const CancellationToken& sessionEnded) const {
  OnBeforeEnterState.Raise(previous, next);
  sessionEnded.ThrowIfCancelled();
  if (previous) previous->Exit(next);
  sessionEnded.ThrowIfCancelled();
}

// Leaves the current state before the session destroys it.
void GameStateMachineModel::EndSession(EmptyState& emptyState) {
  // `_switch` is emptied first, because while it is set, SwitchState refuses every other switch, also the one below.
  std::optional<Framework::CancellationSource> interrupted = std::exchange(_switch, std::nullopt);
  if (interrupted) interrupted->Cancel();

  // This switch ends the services that work in the current state. Just setting `_state`, as below, wouldn't do that.
  // The EmptyState has nothing to load, so the switch is complete when SwitchState returns.
  const bool isInState = _state && !_state->Is<EmptyState>();
  if (isInState) Framework::Forget(SwitchState(emptyState));

  // `emptyState` is destroyed together with the session, but this model isn't. So it has an EmptyState of its own.
  _state = &_betweenSessions;

  // During a switch, the numbers on the screen, such as the energy, stand still. From now on, they may change again.
  FreezeCounters(false);
}

}  // namespace Zendrik::Game
