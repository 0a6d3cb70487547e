#pragma once

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// How a session gets ready, after all its other loaders and before its starters: the preloaders, then the loaders of
// steps, then the scopes of board and base, then the board's state. Each kind runs in the order of registration.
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

// One of the steps of every session, which the first loader of steps runs.
class IInitialSessionStep : public virtual Service {
 public:
  virtual Awaiter<> Execute(CancellationToken token) = 0;
};

// Finds the scope that serves the current game state.
class ActualResolverProvider {
 public:
  ActualResolverProvider(const GameStateMachineModel& model, ScopesManager& scopes, Engine::Scope& session)
      : _model(model), _scopes(scopes), _session(session) {}

  // The session's own in the empty state and during a repair. Null without a state, or while its scope is closed.
  Engine::Scope* ActualResolver() const;

 private:
  const GameStateMachineModel& _model;
  ScopesManager& _scopes;
  Engine::Scope& _session;
};

}  // namespace Zendrik::Game
