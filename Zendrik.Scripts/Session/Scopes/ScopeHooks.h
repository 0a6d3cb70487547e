#pragma once

#include "Engine/Scopes/Service.h"
#include "Engine/Scopes/ServiceClass.h"

// How a service takes part in the life of a scope: it derives from a hook, closed over the scope's tag.
//
//   class QuestsService : public IScopeStarter<SessionInstaller>, public IScopeTickable<SessionInstaller> { ... };
//   const Services<QuestsService> services;   // in its .cpp; a table in Start/Installers names it
//
// A scope awaits its loaders one after the other, then its starters, and ticks from then on. Its late ticks run from
// its first frame. A service may have hooks of the scopes below its own. Its member coroutines end with it.
namespace Zendrik::Game {

using Engine::All;
using Engine::IAsyncStartable;
using Engine::IDisposable;
using Engine::IStartable;
using Engine::Service;
using Engine::Services;
using Framework::Awaiter;
using Framework::CancellationToken;

// The tags of the scopes. They are only ever declared.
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

// Hooks without their tag, for the code that calls them.
template <class Hook, class Tagged>
std::vector<Hook*> Untagged(const All<Tagged>& services) {
  std::vector<Hook*> hooks;
  for (Tagged& service : services) hooks.push_back(&service);
  return hooks;
}

}  // namespace Hooks

template <class TScope>
struct IScopeLoader : virtual Hooks::ScopeLoader {};
template <class TScope>
struct IScopeStarter : virtual Hooks::ScopeStarter {};
// These stand still in any pause ...
template <class TScope>
struct IScopeTickable : virtual Hooks::ScopeTickable {};
template <class TScope>
struct IScopeLateTickable : virtual Hooks::ScopeLateTickable {};
// ... and these, which come first, only in a full one.
template <class TScope>
struct IScopeTickableUnpausable : virtual Hooks::ScopeTickable {};
template <class TScope>
struct IScopeLateTickableUnpausable : virtual Hooks::ScopeLateTickable {};

}  // namespace Zendrik::Game
