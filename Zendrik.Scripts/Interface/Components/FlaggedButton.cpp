/*
 * Copies a combined flag to the button's interactable state whenever the flag changes.
 */
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<FlaggedButton, ClickableGraphic> classes;

}  // namespace

void FlaggedButton::OnCreated() {
  // May still be null afterwards, so OnChanged checks it again.
  if (!Button) Button = Owner().Find<Engine::Button>();
  _changed = Interactable.ValueChanged.Listen(Framework::On<&FlaggedButton::OnChanged>(this));
}

void FlaggedButton::OnChanged() {
  if (Button) Button->SetInteractable(Interactable.Value());
}

}  // namespace Zendrik::Game
