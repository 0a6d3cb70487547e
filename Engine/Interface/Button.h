#pragma once

#include "Engine/Classes/AuthoredEvent.h"
#include "Engine/Input/Pointer.h"
#include "Engine/Interface/Rectangle.h"

namespace Engine {

// What the player can press, anywhere in its rectangle. While its own flag forbids that, it is drawn grey with all that
// lies below it, unless "Greys" is off; while it is pressed, it is drawn darker and lower by "Sink".
class Selectable : public InterfaceComponent, public IPointerDownHandler, public IPointerUpHandler {
 public:
  // Its own flag.
  bool IsInteractable() const { return _interactable; }
  void SetInteractable(bool isInteractable) { _interactable = isInteractable; }
  // It is active, and neither its flag nor a canvas group forbids it.
  bool CanBeUsed() const;

  bool IsGrey() const { return _greys && !_interactable; }
  // How far it is sunk now.
  float Sunk() const { return _press && !_press->IsDragging ? _sink : 0; }

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Selectable> fields);

 private:
  bool _interactable = true, _greys = true;
  float _sink = 0;
  const PointerEvent* _press = nullptr;
};

class Button : public Selectable, public IPointerClickHandler {
 public:
  AuthoredEvent<> Clicked;

  // For another one that stands for it.
  void Press() {
    if (CanBeUsed()) Clicked.Raise();
  }
  void OnPointerClick(PointerEvent& event) override;
  static void DeclareFields(Framework::Fields<Button> fields);
  static void DeclareMethods(Methods<Button> methods) { methods("Press", &Button::Press); }
};

}  // namespace Engine
