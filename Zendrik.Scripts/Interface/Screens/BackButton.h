#pragma once

#include <vector>

#include "Orvane.Framework/Events/Event.h"

namespace Engine {
class InputAction;
}

// The back key closes the screen that was opened last. For this, each screen is registered while it is shown. A press
// of the key is only passed to the one that was registered last.
namespace Zendrik::Game {

class BackButtonStackResolver;

// The base of all screens that react to the back key. The BackButtonStackResolver knows which of them are shown. The
// destructor removes the screen from there.
class IBackButtonHandler {
 public:
  virtual void HandleBackButton() = 0;

 protected:
  ~IBackButtonHandler();

  // Pass true when the screen is shown, so that it is told when the back key is pressed. Pass false when it is hidden.
  // Does nothing if there is no ScreenContext.
  void ListenToBackButton(bool listens);
};

// The register of the screens that react to the back key.
class BackButtonStackResolver {
 public:
  void RegisterHandler(IBackButtonHandler& handler);
  // Takes the screen out of the register. If it was registered twice, only its later entry is removed.
  void UnregisterBackButtonHandler(IBackButtonHandler& handler);
  // Called when the key was pressed. Passes the press to the screen that was registered last.
  void HandleBackButton();

  // Returns all registered screens. The one that was registered last is at the end.
  const std::vector<IBackButtonHandler*>& Handlers() const { return _handlers; }
  bool Has(const IBackButtonHandler& handler) const;
  Framework::Event<> HandlersChanged;

 private:
  std::vector<IBackButtonHandler*> _handlers;
};
using IBackButtonRegister = BackButtonStackResolver;

// Listens to the back key, and tells the BackButtonStackResolver of each press, which passes it to the right screen.
class BackButtonController {
 public:
  explicit BackButtonController(BackButtonStackResolver& resolver);

  // While this is true, the back key does nothing. While the tutorial locks the interface, the key works only for
  // popups that come up by themselves.
  static inline bool BlockBackButton = false;

 private:
  void Press(const Engine::InputAction&);

  BackButtonStackResolver& _resolver;
  Framework::Subscription _presses;
};

}  // namespace Zendrik::Game
