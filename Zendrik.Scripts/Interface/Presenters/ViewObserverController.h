#pragma once

#include "Engine/Log/Log.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// Presenters use this to watch values that have no event for their changes (UIViewPresenterBase::BuildObserver).
class ViewObserverController : public IScopeTickable<LobbyInstaller> {
 public:
  static Engine::Signal<>& Polled();

  void ScopeTick() override { Polled().Raise(); }
};

}  // namespace Zendrik::Game
