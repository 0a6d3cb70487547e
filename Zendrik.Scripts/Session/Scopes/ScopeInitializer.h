#pragma once

#include <vector>

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Session/Scopes/GamePauseStateProvider.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// If a service throws an error while the scope opens, the remaining ones aren't started, and ScopeTick is never called.
class ScopeInitializerBase : public IAsyncStartable, public Engine::ITickable, public Engine::ILateTickable {
 public:
  // Waits until the last starter has ended. Throws a CancelledError if the scope is disposed before that.
  Awaiter<> Started() const { return Framework::OrCancelled(_started.GetAwaiter(), _token); }

  Awaiter<> StartAsync(CancellationToken token) override;
  void Tick() override;
  void LateTick() override;

 protected:
  ScopeInitializerBase(Engine::Scope& scope, const GamePauseStateProvider& pause)
      : _token(scope.Token()), _pause(pause.PauseState()) {}

  std::vector<Hooks::ScopeLoader*> _loaders;
  std::vector<Hooks::ScopeStarter*> _starters;
  std::vector<Hooks::ScopeTickable*> _tickables, _unpausableTickables;
  std::vector<Hooks::ScopeLateTickable*> _lateTickables, _unpausableLateTickables;

 private:
  template <class Hook>
  void Run(const std::vector<Hook*>& unpausable, const std::vector<Hook*>& pausable, void (Hook::*tick)()) const;

  const CancellationToken _token;
  const Tools::Property<PauseState>& _pause;
  Framework::Deferred<> _started;
};

// TScope is the tag of the scope. Its services are found by their base classes, such as IScopeTickable<TScope>.
template <class TScope>
class ScopeInitializer final : public ScopeInitializerBase {
 public:
  ScopeInitializer(Engine::Scope& scope, const GamePauseStateProvider& pause) : ScopeInitializerBase(scope, pause) {
    Collect<IScopeLoader<TScope>>(scope, _loaders);
    Collect<IScopeStarter<TScope>>(scope, _starters);
    Collect<IScopeTickable<TScope>>(scope, _tickables);
    Collect<IScopeTickableUnpausable<TScope>>(scope, _unpausableTickables);
    Collect<IScopeLateTickable<TScope>>(scope, _lateTickables);
    Collect<IScopeLateTickableUnpausable<TScope>>(scope, _unpausableLateTickables);
  }

 private:
  template <class Tagged, class Hook>
  static void Collect(Engine::Scope& scope, std::vector<Hook*>& hooks) {
    hooks = Hooks::Untagged<Hook>(scope.ResolveAll<Tagged>());
  }
};

}  // namespace Zendrik::Game
