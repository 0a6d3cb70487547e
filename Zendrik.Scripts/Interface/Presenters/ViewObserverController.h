#pragma once

#include "Engine/Log/Log.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// Raises Polled in each frame while the lobby is open. Presenters then read the values that they watch by
// BuildObserver.
class ViewObserverController : public IScopeTickable<LobbyInstaller> {
 public:
  static Engine::Signal<>& Polled();

  void ScopeTick() override { Polled().Raise(); }
};

}  // namespace Zendrik::Game
