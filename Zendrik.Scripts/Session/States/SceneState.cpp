/*
 * Activates a state's scene root on entry, loading the scene first if needed, and deactivates it
 * on exit. The two scope strategies wrap these steps and differ in when they load and destroy the
 * scope.
 */
#include "Zendrik.Scripts/Session/States/SceneState.h"

namespace Zendrik::Game {

const Services<DefaultStateStrategy, SelfScopeManagerStateStrategy, ReversSelfScopeManagerStateStrategy> services;

Awaiter<> DefaultStateStrategy::OnEnter(StateParts state, CancellationToken token) {
  if (!state.SceneProvider.IsSceneLoaded().Value()) co_await state.SceneProvider.Load();
  if (token.IsCancelled()) co_return;  // the state has been left meanwhile

  ISceneRoot* const root = state.SceneProvider.AnyRoot();
  if (!root) throw Framework::InvalidOperationError("The scene of " + std::string(state.ScopeName) + " has no root.");
  state.SceneRootController.Activate(*root);
}

void DefaultStateStrategy::OnExit(StateParts state) {
  // The state can be left while its scene is still loading, and then there may be no root to
  // deactivate.
  ISceneRoot* const root = state.SceneProvider.AnyRoot();
  if (root) state.SceneRootController.Deactivate(*root);
}

Awaiter<> SelfScopeManagerStateStrategy::OnEnter(StateParts state, CancellationToken token) {
  co_await DefaultStateStrategy::OnEnter(state, token);
  // The call above also returns normally if the state was left during loading. Without this check,
  // the scope would open after OnExit had destroyed it.
  if (!token.IsCancelled()) Framework::Forget(_scopes.Get(state.ScopeName).Load());
}

void SelfScopeManagerStateStrategy::OnExit(StateParts state) {
  DefaultStateStrategy::OnExit(state);
  _scopes.Get(state.ScopeName).Destroy();
}

Awaiter<> ReversSelfScopeManagerStateStrategy::OnEnter(StateParts state, CancellationToken token) {
  // Not awaited, so a slow scope doesn't delay the scene.
  Framework::Forget(_scopes.Get(state.ScopeName).Load());
  co_await DefaultStateStrategy::OnEnter(state, std::move(token));
}

void ReversSelfScopeManagerStateStrategy::OnExit(StateParts state) {
  _scopes.Get(state.ScopeName).Destroy();
  DefaultStateStrategy::OnExit(state);
}

}  // namespace Zendrik::Game
