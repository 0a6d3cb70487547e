#pragma once

#include <memory>

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// The lobby is the scope (ScopeHooks.h) of everything that needs a signed-in player. When it opens, it connects to the
// game server, sends the commands that are left from the last run, and loads the player's state. Then it opens the
// session, which is a scope below it. The lobby is closed when the game ends or is loaded again.
namespace Zendrik::Game {

struct LoadContext;

// Opens and closes the lobby, the scope of everything that needs a signed-in player.
class LobbyLifetimeScopeService {
 public:
  explicit LobbyLifetimeScopeService(Engine::Scope& root);

  // Opens the lobby with what the start steps have loaded (`context`). If a lobby is already open, it is closed first.
  // The lobby also needs the services ConnectionParams and NetworkOptions from the root scope.
  Engine::Scope& Open(std::unique_ptr<LoadContext> context);
  void Close();
  // Returns the lobby's scope, or null if none is open.
  Engine::Scope* LifetimeScope() const { return _lobby.Get(); }

 private:
  Engine::Scope& _root;
  Engine::Ref<Engine::Scope> _lobby;
  Framework::Subscription _quitting;
};

// Refers to the scope of the session. Null while no session is open.
struct SessionLifetimeScopeService {
  Engine::Ref<Engine::Scope> LifetimeScope;
};

// Derive from this class if a service of the root scope or the lobby has to do something when a lobby opens or closes.
class ILobbyListener : public virtual Service {
 public:
  // Called before the lobby connects to the server. The lobby waits for each listener, one after the other.
  virtual Awaiter<> OnLobbyStarting(Engine::Scope& /*lobby*/) { return Framework::ToAsync(); }
  // Called while the lobby closes. Its session has already been closed by then.
  virtual void OnLobbyDisposed() {}
};

// Loads the list of social networks that the player's account is connected with. This happens while the player's state
// is loaded, and the session opens when both are there.
class ILoadBindingsController : public virtual Service {
 public:
  virtual Awaiter<> Load(CancellationToken token) = 0;
};

}  // namespace Zendrik::Game
