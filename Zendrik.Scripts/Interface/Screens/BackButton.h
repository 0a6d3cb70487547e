#pragma once

#include <vector>

#include "Orvane.Framework/Events/Event.h"

namespace Engine {
class InputAction;
}

// The back key closes the screen that was opened last: screens register while they show, and a press goes to the most
// recent one alone.
namespace Zendrik::Game {

class BackButtonStackResolver;

// One that is destroyed leaves the register by itself.
class IBackButtonHandler {
 public:
  virtual void HandleBackButton() = 0;

 protected:
  ~IBackButtonHandler();

  // With the register of the application, at most once. Without a register, nothing happens.
  void ListenToBackButton(bool listens);
};

class BackButtonStackResolver {
 public:
  void RegisterHandler(IBackButtonHandler& handler);
  // Takes out its most recent entry.
  void UnregisterBackButtonHandler(IBackButtonHandler& handler);
  void HandleBackButton();

  // The most recent comes last.
  const std::vector<IBackButtonHandler*>& Handlers() const { return _handlers; }
  bool Has(const IBackButtonHandler& handler) const;
  Framework::Event<> HandlersChanged;

 private:
  std::vector<IBackButtonHandler*> _handlers;
};
using IBackButtonRegister = BackButtonStackResolver;

// Hands the presses of the key to the register, for as long as it lives.
class BackButtonController {
 public:
  explicit BackButtonController(BackButtonStackResolver& resolver);

  // Under the tutorial's lock presses are for popups alone, and with this for nothing.
  static inline bool BlockBackButton = false;

 private:
  void Press(const Engine::InputAction&);

  BackButtonStackResolver& _resolver;
  Framework::Subscription _presses;
};

}  // namespace Zendrik::Game
