#pragma once

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// How a session loads. After the session's other loaders and before its starters, the following steps run in this
// order:
//
//   1. the ISessionPreloaders;
//   2. the IInitialStepsLoaders, of which the first runs all IInitialSessionSteps;
//   3. the loading of the scopes for the board and the base;
//   4. the switch to the board, except during the tutorial.
//
// Services of the same kind run one after the other, in the order in which they are registered.
namespace Zendrik::Game {

class GameStateMachineModel;
class ScopesManager;

class ISessionPreloader : public virtual Service {
 public:
  virtual Awaiter<> Load(CancellationToken token) = 0;
};

class IInitialStepsLoader : public virtual Service {
 public:
  virtual Awaiter<> Execute(CancellationToken token) = 0;
};

class IInitialSessionStep : public virtual Service {
 public:
  virtual Awaiter<> Execute(CancellationToken token) = 0;
};

// Finds the scope of the current game state: the services that exist only on the board, for example.
class ActualResolverProvider {
 public:
  ActualResolverProvider(const GameStateMachineModel& model, ScopesManager& scopes, Engine::Scope& session)
      : _model(model), _scopes(scopes), _session(session) {}

  // During a repair, and in states without a scene, this is the scope of the session. Returns null if there is no
  // state, or if the state's scope is closed.
  Engine::Scope* ActualResolver() const;

 private:
  const GameStateMachineModel& _model;
  ScopesManager& _scopes;
  Engine::Scope& _session;
};

}  // namespace Zendrik::Game
