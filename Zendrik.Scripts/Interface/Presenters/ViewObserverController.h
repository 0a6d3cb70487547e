#pragma once

#include "Engine/Log/Log.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// Has the values read that presenters observe (BuildObserver), at each tick of the lobby.
class ViewObserverController : public IScopeTickable<LobbyInstaller> {
 public:
  static Engine::Signal<>& Polled();

  void ScopeTick() override { Polled().Raise(); }
};

}  // namespace Zendrik::Game
