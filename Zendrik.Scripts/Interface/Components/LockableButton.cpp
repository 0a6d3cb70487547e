/*
 * Keeps the button's interactable state equal to a combined flag while the component is enabled.
 */
#include "Zendrik.Scripts/Interface/Components/LockableButton.h"

#include "Engine/Interface/Button.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<LockableButton> classes;

}  // namespace

Engine::Button& LockableButton::Button() const {
  return *Engine::Ref(Owner().Find<Engine::Button>());
}

void LockableButton::OnEnabled() {
  _changes = _flag.ValueChanged.Listen(Framework::On<&LockableButton::Apply>(this));
  // The flag may have changed while disabled, when OnDisabled had dropped the subscription.
  Apply();
}

void LockableButton::Apply() {
  Button().SetInteractable(_flag.Value());
}

}  // namespace Zendrik::Game
