#pragma once

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class InputService;

// Lets the player pick a card by touching it. Only a new touch counts: a finger that already lies on a card when Enable
// is called picks nothing.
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
