#pragma once

#include <vector>

#include "Orvane.Framework/Events/Event.h"

namespace Engine {
class InputAction;
}

// When the player presses the back key of the phone, only the screen that was shown last is told. Usually, it closes
// then.
namespace Zendrik::Game {

class BackButtonStackResolver;

// The base of all screens that react to the back key.
class IBackButtonHandler {
 public:
  virtual void HandleBackButton() = 0;

 protected:
  ~IBackButtonHandler();

  // Call this with true when the screen is shown, and with false when it is hidden.
  void ListenToBackButton(bool listens);
};

// The list of the screens that are shown and react to the back key.
class BackButtonStackResolver {
 public:
  void RegisterHandler(IBackButtonHandler& handler);
  // If the screen was added twice, only the later entry is removed.
  void UnregisterBackButtonHandler(IBackButtonHandler& handler);
  void HandleBackButton();

  // The screen that was added last is at the end.
  const std::vector<IBackButtonHandler*>& Handlers() const { return _handlers; }
  bool Has(const IBackButtonHandler& handler) const;
  Framework::Event<> HandlersChanged;  // raised when a screen was added or removed

 private:
  std::vector<IBackButtonHandler*> _handlers;
};
using IBackButtonRegister = BackButtonStackResolver;

// Listens to the back key. While a lesson locks the interface, the key works only for popups that come up by
// themselves.
class BackButtonController {
 public:
  explicit BackButtonController(BackButtonStackResolver& resolver);

  static inline bool BlockBackButton = false;  // set by stories such as the tutorial

 private:
  void Press(const Engine::InputAction&);

  BackButtonStackResolver& _resolver;
  Framework::Subscription _presses;
};

}  // namespace Zendrik::Game
