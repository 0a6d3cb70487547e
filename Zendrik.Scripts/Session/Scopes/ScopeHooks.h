#pragma once

#include "Engine/Scopes/Service.h"
#include "Engine/Scopes/ServiceClass.h"

// A scope is a set of services that exist together, such as those of a session, or those of the board (see
// Engine/Scopes/Scope.h). By its base classes, called hooks, a service says when it wants to be called. The following
// service is called when a session begins, and then in each frame. SessionInstaller is the tag, or name, of the
// session's scope:
//
//   class QuestsService : public IScopeStarter<SessionInstaller>, public IScopeTickable<SessionInstaller> { ... };
//   const Services<QuestsService> services;   // in its .cpp; a table in Start/Installers names the service
//
// When a scope opens, it calls its loaders (IScopeLoader) one after the other, and waits for each of them. Then it does
// the same with its starters (IScopeStarter). From then on, it calls its tickables (IScopeTickable) in each frame. Only
// the late tickables are called from the first frame on, even while the loaders still work.
//
// A service of the session can also have hooks of a scope that is opened below the session, such as the board's.
namespace Zendrik::Game {

using Engine::All;
using Engine::IAsyncStartable;
using Engine::IDisposable;
using Engine::IStartable;
using Engine::Service;
using Engine::Services;
using Framework::Awaiter;
using Framework::CancellationToken;

// The tags of the scopes. They only serve as names, so none of them needs to be defined. The root exists while the
// program runs. The other scopes are opened below it, in this order: the lobby holds all that needs a signed-in player,
// the session all that needs the player's state, and the rest belong to parts of the game, such as the board (Path) and
// the base (Builder).
class RootLifetimeScope;
struct LoadInstaller;
struct LobbyInstaller;
struct SessionInstaller;
struct ChatInstaller;
struct PathInstaller;
struct BuilderInstaller;
struct CompletedBuilderInstaller;
struct FixingBuilderInstaller;
struct EquipInstaller;
struct RaidInstaller;
struct HeistInstaller;
struct PvpInstaller;
struct GlobalMapInstaller;
struct CharacterCustomizationInstaller;
struct InventoryInstaller;
class CardChanceLifetimeScope;

namespace Hooks {

// Services don't derive directly from these structs, but from the templates below, such as IScopeTickable.
struct ScopeLoader : virtual Service {
  // The token is cancelled when the scope is disposed.
  virtual Awaiter<> ScopeLoadAsync(CancellationToken token) = 0;
};
struct ScopeStarter : virtual Service {
  virtual Awaiter<> ScopeStartAsync(CancellationToken token) = 0;
};
struct ScopeTickable : virtual Service {
  virtual void ScopeTick() = 0;
};
struct ScopeLateTickable : virtual Service {
  virtual void ScopeLateTick() = 0;
};

// Returns the services as pointers to a class without a tag, such as ScopeTickable, so that the same code can call the
// services of any scope.
template <class Hook, class Tagged>
std::vector<Hook*> Untagged(const All<Tagged>& services) {
  std::vector<Hook*> hooks;
  for (Tagged& service : services) hooks.push_back(&service);
  return hooks;
}

}  // namespace Hooks

// A service derives from IScopeLoader or IScopeStarter to be called when the scope with the tag TScope opens.
template <class TScope>
struct IScopeLoader : virtual Hooks::ScopeLoader {};
template <class TScope>
struct IScopeStarter : virtual Hooks::ScopeStarter {};
// ScopeTick is called in each frame, and ScopeLateTick later in the frame, when everything has moved. Neither is called
// while the game is paused (see PauseState).
template <class TScope>
struct IScopeTickable : virtual Hooks::ScopeTickable {};
template <class TScope>
struct IScopeLateTickable : virtual Hooks::ScopeLateTickable {};
// The next two are called even while the game is paused, except in a full pause. In each frame, they come before the
// services that stop during a pause.
template <class TScope>
struct IScopeTickableUnpausable : virtual Hooks::ScopeTickable {};
template <class TScope>
struct IScopeLateTickableUnpausable : virtual Hooks::ScopeLateTickable {};

}  // namespace Zendrik::Game
