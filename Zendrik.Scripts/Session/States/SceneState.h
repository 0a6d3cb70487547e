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

// What a game state consists of: a scene, the controller that shows and hides this scene, and the name of a scope.
struct StateParts {
  ISceneProvider& SceneProvider;
  ISceneRootController& SceneRootController;
  std::string_view ScopeName;
};

// Says what happens when a state is entered and left: its scene is shown and hidden, and the services that work in this
// scene (its scope) may be started and ended too. The scene stays loaded, so that the player can return at once.
class IStateStrategy : public virtual Service {
 public:
  virtual Awaiter<> OnEnter(StateParts state, CancellationToken token) = 0;
  virtual void OnExit(StateParts state) = 0;
};

// Shows the scene when the state is entered, and hides it when the state is left. If the scene isn't loaded yet, it is
// loaded first. Doesn't open or close the scope of the state.
class DefaultStateStrategy : public IStateStrategy {
 public:
  Awaiter<> OnEnter(StateParts state, CancellationToken token) override;
  void OnExit(StateParts state) override;
};

// Shows the scene, and then opens the scope with the services that work in it. Doesn't wait until these services have
// started. When the state is left, hides the scene and then closes the scope.
class SelfScopeManagerStateStrategy final : public DefaultStateStrategy {
 public:
  explicit SelfScopeManagerStateStrategy(ScopesManager& scopes) : _scopes(scopes) {}
  Awaiter<> OnEnter(StateParts state, CancellationToken token) override;
  void OnExit(StateParts state) override;

 private:
  ScopesManager& _scopes;
};

// Does the same as SelfScopeManagerStateStrategy in another order: it opens the scope and then shows the scene. When
// the state is left, it closes the scope and then hides the scene.
class ReversSelfScopeManagerStateStrategy final : public DefaultStateStrategy {
 public:
  explicit ReversSelfScopeManagerStateStrategy(ScopesManager& scopes) : _scopes(scopes) {}
  Awaiter<> OnEnter(StateParts state, CancellationToken token) override;
  void OnExit(StateParts state) override;

 private:
  ScopesManager& _scopes;
};

// The base of SceneState, with all that is the same for every kind of scene. If a derived class overrides OnEnter or
// OnExit, it must also call the same function of this class.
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
