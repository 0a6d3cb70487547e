#pragma once

#include <string_view>

#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"
#include "Zendrik.Scripts/Session/Scopes/ScopesManager.h"
#include "Zendrik.Scripts/Session/States/State.h"

// A state with a scene and a scope:
//
//   class PathState final : public SceneState<PathSceneProvider> {
//    public:
//     PathState(PathSceneProvider& scene, PathSceneRootController& root, DefaultStateStrategy& strategy)
//         : SceneState(scene, root, strategy, ScopeNames::Path) {}
//   };
namespace Zendrik::Game {

// What a state is made of.
struct StateParts {
  ISceneProvider& SceneProvider;
  ISceneRootController& SceneRootController;
  std::string_view ScopeName;
};

// In which order a state's scene and scope come and go. None of them unloads a scene.
class IStateStrategy : public virtual Service {
 public:
  virtual Awaiter<> OnEnter(StateParts state, CancellationToken token) = 0;
  virtual void OnExit(StateParts state) = 0;
};

// The scene alone: loaded where it is not, shown, hidden.
class DefaultStateStrategy : public IStateStrategy {
 public:
  Awaiter<> OnEnter(StateParts state, CancellationToken token) override;
  void OnExit(StateParts state) override;
};

// The scene, then the scope, on both ways. Entering does not wait for the scope's start.
class SelfScopeManagerStateStrategy final : public DefaultStateStrategy {
 public:
  explicit SelfScopeManagerStateStrategy(ScopesManager& scopes) : _scopes(scopes) {}
  Awaiter<> OnEnter(StateParts state, CancellationToken token) override;
  void OnExit(StateParts state) override;

 private:
  ScopesManager& _scopes;
};

// The scope, then the scene.
class ReversSelfScopeManagerStateStrategy final : public DefaultStateStrategy {
 public:
  explicit ReversSelfScopeManagerStateStrategy(ScopesManager& scopes) : _scopes(scopes) {}
  Awaiter<> OnEnter(StateParts state, CancellationToken token) override;
  void OnExit(StateParts state) override;

 private:
  ScopesManager& _scopes;
};

// Overrides of OnEnter and OnExit call these.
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
