#include "Zendrik.Scripts/Interface/Screens/BackButton.h"

#include <algorithm>

#include "Engine/Input/Input.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"

namespace Zendrik::Game {

IBackButtonHandler::~IBackButtonHandler() {
  ListenToBackButton(false);
}

// The back key goes to the screen that has begun to listen last, and usually closes it.
void IBackButtonHandler::ListenToBackButton(bool listens) {
  ScreenContext* const context = ScreenContext::TryCurrent();
  if (!context) return;

  BackButtonStackResolver& resolver = context->BackButton;
  if (listens) {
    if (!resolver.Has(*this)) resolver.RegisterHandler(*this);
  } else {
    // Other code can call RegisterHandler too, so there may be several entries.
    while (resolver.Has(*this)) resolver.UnregisterBackButtonHandler(*this);
  }
}

void BackButtonStackResolver::RegisterHandler(IBackButtonHandler& handler) {
  _handlers.push_back(&handler);
  HandlersChanged.Raise();
}

void BackButtonStackResolver::UnregisterBackButtonHandler(IBackButtonHandler& handler) {
  const auto found = std::find(_handlers.rbegin(), _handlers.rend(), &handler);
  if (found == _handlers.rend()) return;
  _handlers.erase(std::next(found).base());  // the entry that `found`, a reverse iterator, stands for
  HandlersChanged.Raise();
}

void BackButtonStackResolver::HandleBackButton() {
  if (!_handlers.empty()) _handlers.back()->HandleBackButton();
}

bool BackButtonStackResolver::Has(const IBackButtonHandler& handler) const {
  return std::ranges::find(_handlers, &handler) != _handlers.end();
}

BackButtonController::BackButtonController(BackButtonStackResolver& resolver)
    : _resolver(resolver),
      _presses(Engine::Input::Actions().Back.Performed.Listen(Framework::On<&BackButtonController::Press>(this))) {}

void BackButtonController::Press(const Engine::InputAction&) {
  // A lesson can lock the interface, so that the player doesn't leave the screen that it explains.
  const UiBlockController& lock = UiBlockController::Instance();
  const bool isLocked = lock.IsActive() && !lock.IsSuspended;  // it is suspended for popups, which may be closed
  if (!BlockBackButton && !isLocked) _resolver.HandleBackButton();
}

}  // namespace Zendrik::Game
