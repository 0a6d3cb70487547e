#include "Engine/Interface/Button.h"

#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/ClickInterception.h"

namespace Engine {
namespace {

const Register<Button, ClickInterception> classes;

}  // namespace

void Selectable::DeclareFields(Framework::Fields<Selectable> fields) {
  fields("Interactable", &Selectable::_interactable);
  fields("Sink", &Selectable::_sink);
  fields("Greys", &Selectable::_greys);
}

bool Selectable::CanBeUsed() const {
  if (!_interactable || !IsActiveInScene()) return false;

  // Any CanvasGroup above this widget can keep the player from pressing it. The search ends at a group that ignores the
  // groups above itself.
  for (const Engine::Rectangle* each = &Rectangle(); each; each = each->Parent()) {
    const CanvasGroup* const group = each->Components.Group;
    if (!group) continue;
    if (!group->Interactable) return false;
    if (group->IgnoreParentGroups) return true;
  }
  return true;
}

void Selectable::OnPointerDown(PointerEvent& event) {
  if (CanBeUsed()) _press = &event;
}

void Selectable::OnPointerUp(PointerEvent&) {
  _press = nullptr;
}

void Selectable::OnEnabled() {
  Enter(&Engine::Rectangle::KnownComponents::Selectable);
}

void Selectable::OnDisabled() {
  Leave(&Engine::Rectangle::KnownComponents::Selectable);
  _press = nullptr;
}

void Button::DeclareFields(Framework::Fields<Button> fields) {
  Selectable::DeclareFields(fields);
  fields("Clicked", &Button::Clicked);
}

void Button::OnPointerClick(PointerEvent&) {
  if (!CanBeUsed()) return;

  // This component takes over the clicks of the button as long as it is enabled.
  const auto* const interception = Owner().Find<ClickInterception>();
  if (interception && interception->IsEnabled()) {
    interception->Clicked.Raise();
  } else {
    Clicked.Raise();
  }
}

}  // namespace Engine
