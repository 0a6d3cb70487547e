#pragma once

#include <string_view>

#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"
#include "Zendrik.Scripts/Session/Scopes/ScopesManager.h"
#include "Zendrik.Scripts/Session/States/State.h"

// A game state that has a scene of its own, and a scope with the services that work in this scene. Most states are of
// this kind:
//
//   class PathState final : public SceneState<PathSceneProvider> {
//    public:
//     PathState(PathSceneProvider& scene, PathSceneRootController& root, DefaultStateStrategy& strategy)
//         : SceneState(scene, root, strategy, ScopeNames::Path) {}
//   };
namespace Zendrik::Game {

struct StateParts {
  ISceneProvider& SceneProvider;
  ISceneRootController& SceneRootController;
  std::string_view ScopeName;
};

// Shows and hides the scene of a state. The scene stays loaded, so that the player can return at once.
class IStateStrategy : public virtual Service {
 public:
  virtual Awaiter<> OnEnter(StateParts state, CancellationToken token) = 0;
  virtual void OnExit(StateParts state) = 0;
};

// Doesn't open or close the scope of the state.
class DefaultStateStrategy : public IStateStrategy {
 public:
  Awaiter<> OnEnter(StateParts state, CancellationToken token) override;
  void OnExit(StateParts state) override;
};

// Opens the scope after the scene is shown, without waiting for its services, and closes it after the scene is hidden.
class SelfScopeManagerStateStrategy final : public DefaultStateStrategy {
 public:
  explicit SelfScopeManagerStateStrategy(ScopesManager& scopes) : _scopes(scopes) {}
  Awaiter<> OnEnter(StateParts state, CancellationToken token) override;
  void OnExit(StateParts state) override;

 private:
  ScopesManager& _scopes;
};

// Opens the scope before the scene is shown, and closes it before the scene is hidden.
class ReversSelfScopeManagerStateStrategy final : public DefaultStateStrategy {
 public:
  explicit ReversSelfScopeManagerStateStrategy(ScopesManager& scopes) : _scopes(scopes) {}
  Awaiter<> OnEnter(StateParts state, CancellationToken token) override;
  void OnExit(StateParts state) override;

 private:
  ScopesManager& _scopes;
};

// If a derived class overrides OnEnter or OnExit, it must also call the same function of this class.
class SceneStateBase : public IState {
 public:
  ISceneProvider* AnySceneProvider() const final { return &_parts.SceneProvider; }
  std::string_view ScopeName() const { return _parts.ScopeName; }

 protected:
  SceneStateBase(ISceneProvider& provider, ISceneRootController& rootController, IStateStrategy& strategy,
                 std::string_view scopeName, bool isTransition = false)
      : IState(isTransition), _parts{provider, rootController, scopeName}, _strategy(strategy) {}

  Awaiter<> OnEnter(CancellationToken token) override { return _strategy.OnEnter(_parts, std::move(token)); }
  void OnExit(IState&) override { _strategy.OnExit(_parts); }

 private:
  const StateParts _parts;
  IStateStrategy& _strategy;
};

template <class TSceneProvider>
class SceneState : public SceneStateBase {
 public:
  TSceneProvider& SceneProvider() const { return static_cast<TSceneProvider&>(*AnySceneProvider()); }

 protected:
  SceneState(TSceneProvider& provider, ISceneRootController& rootController, IStateStrategy& strategy,
             std::string_view scopeName, bool isTransition = false)
      : SceneStateBase(provider, rootController, strategy, scopeName, isTransition) {}
};

}  // namespace Zendrik::Game
