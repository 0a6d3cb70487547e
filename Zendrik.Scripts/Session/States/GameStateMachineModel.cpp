#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"

namespace Zendrik::Game {

const Services<GameStateMachineModel> services;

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

  struct Pending {
    std::optional<Framework::CancellationSource>& Mark;
    CancellationToken Interrupted;

    ~Pending() {
      if (!Interrupted.IsCancelled()) Mark.reset();
    }
  };
  const Pending pending{_switch, _switch.emplace().Token()};
  IState* const previous = _state;

  if (ISceneProvider* scene = nextState.AnySceneProvider(); scene && preloadNextStateScene) {
    if (!scene->IsSceneLoaded().Value()) co_await Framework::OrCancelled(scene->Load(), pending.Interrupted);
    if (token.IsCancelled()) co_return;
  }
  OnBeforeEnterState.Raise(previous, nextState);
  pending.Interrupted.ThrowIfCancelled();
  if (previous) previous->Exit(nextState);
  pending.Interrupted.ThrowIfCancelled();
  if (token.IsCancelled()) co_return;

  _state = &nextState;
  co_await Framework::OrCancelled(nextState.Enter(), pending.Interrupted);
  pending.Interrupted.ThrowIfCancelled();
  OnGameStateChange.Raise(previous, nextState);
}

void GameStateMachineModel::EndSession(EmptyState& emptyState) {
  if (auto interrupted = std::exchange(_switch, std::nullopt)) interrupted->Cancel();
  if (_state && !_state->Is<EmptyState>()) Framework::Forget(SwitchState(emptyState));
  _state = &_betweenSessions;
  Flag.SetValue(false);
}

}  // namespace Zendrik::Game
