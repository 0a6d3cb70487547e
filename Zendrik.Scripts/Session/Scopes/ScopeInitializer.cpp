#include "Zendrik.Scripts/Session/Scopes/ScopeInitializer.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

Awaiter<> ScopeInitializerBase::StartAsync(CancellationToken token) {
  // If a loader or a starter has called off its own work, WasCancelled catches the error, and the next one is called.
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

// Calls the function `tick` of all services. An Unscaled pause stops only the pausable ones, and a Full pause all.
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

  // One of these services may just have paused the game. An Unscaled pause counts at once, but a Full one only from the
  // next frame on.
  if (_pause.Value() != PauseState::Unscaled) callAll(pausable);
}

void ScopeInitializerBase::Tick() {
  if (_started.IsCompleted()) Run(_unpausableTickables, _tickables, &Hooks::ScopeTickable::ScopeTick);
}

void ScopeInitializerBase::LateTick() {
  Run(_unpausableLateTickables, _lateTickables, &Hooks::ScopeLateTickable::ScopeLateTick);
}

}  // namespace Zendrik::Game
