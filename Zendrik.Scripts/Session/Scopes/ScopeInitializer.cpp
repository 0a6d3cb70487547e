#include "Zendrik.Scripts/Session/Scopes/ScopeInitializer.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

Awaiter<> ScopeInitializerBase::StartAsync(CancellationToken token) {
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

template <class Hook>
void ScopeInitializerBase::Run(const std::vector<Hook*>& unpausable, const std::vector<Hook*>& pausable,
                               void (Hook::*tick)()) const {
  const auto call = [&](const std::vector<Hook*>& hooks) {
    for (Hook* hook : hooks) {
      if (_token.IsCancelled()) return;
      (hook->*tick)();
    }
  };
  if (_pause.Value() == PauseState::Full) return;
  call(unpausable);
  // A full pause that has just begun counts from the next frame on.
  if (_pause.Value() != PauseState::Unscaled) call(pausable);
}

void ScopeInitializerBase::Tick() {
  if (_started.IsCompleted()) Run(_unpausableTickables, _tickables, &Hooks::ScopeTickable::ScopeTick);
}

void ScopeInitializerBase::LateTick() {
  Run(_unpausableLateTickables, _lateTickables, &Hooks::ScopeLateTickable::ScopeLateTick);
}

}  // namespace Zendrik::Game
