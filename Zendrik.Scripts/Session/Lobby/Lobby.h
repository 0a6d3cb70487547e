#pragma once

#include <memory>

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// The lobby is the scope (ScopeHooks.h) of everything that needs a signed-in player. When it opens, it connects to the
// game server, sends the commands that are left from the last run, and loads the player's state. Then it opens the
// session, which is a scope below it. The lobby is closed when the game ends or is loaded again.
namespace Zendrik::Game {

struct LoadContext;

class LobbyLifetimeScopeService {
 public:
  explicit LobbyLifetimeScopeService(Engine::Scope& root);

  // The lobby also needs the services ConnectionParams and NetworkOptions from the root scope.
  Engine::Scope& Open(std::unique_ptr<LoadContext> context);
  void Close();
  // Null if no lobby is open.
  Engine::Scope* LifetimeScope() const { return _lobby.Get(); }

 private:
  Engine::Scope& _root;
  Engine::Ref<Engine::Scope> _lobby;
  Framework::Subscription _quitting;
};

// Null while no session is open.
struct SessionLifetimeScopeService {
  Engine::Ref<Engine::Scope> LifetimeScope;
};

// For services of the root scope or the lobby that have to do something when a lobby opens or closes.
class ILobbyListener : public virtual Service {
 public:
  // Called before the lobby connects to the server. The lobby waits for each listener, one after the other.
  virtual Awaiter<> OnLobbyStarting(Engine::Scope& /*lobby*/) { return Framework::ToAsync(); }
  // The lobby's session has already been closed by then.
  virtual void OnLobbyDisposed() {}
};

// Loads the list of social networks with which the player's account is connected.
class ILoadBindingsController : public virtual Service {
 public:
  virtual Awaiter<> Load(CancellationToken token) = 0;
};

}  // namespace Zendrik::Game
