#pragma once

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class InputService;

// While it is enabled, it clicks the card on which a finger comes down. One that still rests there picks nothing.
class CardsRaycaster : public IScopeTickable<CardChanceLifetimeScope> {
 public:
  explicit CardsRaycaster(InputService& input) : _input(input) {}

  void Enable() { _isEnabled = true; }
  void Disable() { _isEnabled = false; }
  bool IsEnabled() const { return _isEnabled; }

  void ScopeTick() override;

 private:
  InputService& _input;
  bool _isEnabled = false;
};

}  // namespace Zendrik::Game
