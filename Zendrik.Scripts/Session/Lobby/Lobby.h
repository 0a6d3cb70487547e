#pragma once

#include <memory>

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// The lobby holds all that needs a signed-in player. It connects, sends what an earlier run left unsent, loads the
// player, and opens the session below itself. It lasts until the game is reloaded or ends.
namespace Zendrik::Game {

struct LoadContext;

// A service of the root.
class LobbyLifetimeScopeService {
 public:
  explicit LobbyLifetimeScopeService(Engine::Scope& root);

  // In place of the one before. The root has the ConnectionParams and the NetworkOptions.
  Engine::Scope& Open(std::unique_ptr<LoadContext> context);
  void Close();
  // Null while there is none.
  Engine::Scope* LifetimeScope() const { return _lobby.Get(); }

 private:
  Engine::Scope& _root;
  Engine::Ref<Engine::Scope> _lobby;
  Framework::Subscription _quitting;
};

// A service of the lobby.
struct SessionLifetimeScopeService {
  Engine::Ref<Engine::Scope> LifetimeScope;
};

// For services of the root or the lobby that hold something of a lobby's.
class ILobbyListener : public virtual Service {
 public:
  // Awaited, one after the other, before the network starts.
  virtual Awaiter<> OnLobbyStarting(Engine::Scope& /*lobby*/) { return Framework::ToAsync(); }
  // The session has been disposed.
  virtual void OnLobbyDisposed() {}
};

// Loads the player's social bindings while the player is loaded. The session waits for both.
class ILoadBindingsController : public virtual Service {
 public:
  virtual Awaiter<> Load(CancellationToken token) = 0;
};

}  // namespace Zendrik::Game
