#include "Zendrik.Scripts/Session/Scopes/ScopeInitializer.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

// Calls all loaders, and then all starters, one after the other. If the scope is disposed, nothing more is called.
Awaiter<> ScopeInitializerBase::StartAsync(CancellationToken token) {
  // A loader or a starter may throw a CancelledError although the scope stays open, because it has only called off its
  // own work. WasCancelled catches this error, so that the next one is called all the same.
  for (Hooks::ScopeLoader* loader : _loaders) {
    co_await Engine::WasCancelled(loader->ScopeLoadAsync(token));
    if (token.IsCancelled()) co_return;
  }

  for (Hooks::ScopeStarter* starter : _starters) {
    co_await Engine::WasCancelled(starter->ScopeStartAsync(token));
    if (token.IsCancelled()) co_return;
  }

  _started.Complete();
}

// Called in each frame. Calls the function `tick` of all services. There are two kinds of pauses: a Full pause stops
// all services, and an Unscaled pause stops only the pausable ones.
template <class Hook>
void ScopeInitializerBase::Run(const std::vector<Hook*>& unpausable, const std::vector<Hook*>& pausable,
                               void (Hook::*tick)()) const {
  const auto callAll = [&](const std::vector<Hook*>& services) {
    for (Hook* service : services) {
      if (_token.IsCancelled()) return;  // a service has closed the scope
      (service->*tick)();
    }
  };

  if (_pause.Value() == PauseState::Full) return;
  callAll(unpausable);

  // The pause is read again, because one of the services that were just called may have changed it.
  if (_pause.Value() != PauseState::Unscaled) callAll(pausable);
}

void ScopeInitializerBase::Tick() {
  if (_started.IsCompleted()) Run(_unpausableTickables, _tickables, &Hooks::ScopeTickable::ScopeTick);
}

void ScopeInitializerBase::LateTick() {
  Run(_unpausableLateTickables, _lateTickables, &Hooks::ScopeLateTickable::ScopeLateTick);
}

}  // namespace Zendrik::Game
