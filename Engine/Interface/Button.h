#pragma once

#include "Engine/Classes/AuthoredEvent.h"
#include "Engine/Input/Pointer.h"
#include "Engine/Interface/Rectangle.h"

namespace Engine {

// The base of all that can be pressed, such as buttons. It can be pressed anywhere in its rectangle. While it is not
// interactable, it is drawn in grey with all that lies below it, unless "Greys" is false. While it is pressed, it is
// darker, and "Sink" units lower.
class Selectable : public InterfaceComponent, public IPointerDownHandler, public IPointerUpHandler {
 public:
  // Returns false if this widget itself was switched off. Use CanBeUsed to find out whether the player can press it.
  bool IsInteractable() const { return _interactable; }
  void SetInteractable(bool isInteractable) { _interactable = isInteractable; }
  // Returns whether the player can press it now: it is active, interactable, and no CanvasGroup above it is switched
  // off.
  bool CanBeUsed() const;

  bool IsGrey() const { return _greys && !_interactable; }
  // Returns how many units lower it is drawn at the moment: more than 0 only while it is pressed.
  float PressedDepth() const { return _press && !_press->IsDragging ? _sink : 0; }

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Selectable> fields);

 private:
  bool _interactable = true, _greys = true;
  float _sink = 0;
  const PointerEvent* _press = nullptr;  // null while it isn't pressed
};

// Raises `Clicked` when the player has pressed the button and let go.
class Button : public Selectable, public IPointerClickHandler {
 public:
  AuthoredEvent<> Clicked;

  // Does the same as a click of the player. So the button can also be pressed by way of another object.
  void Press() {
    if (CanBeUsed()) Clicked.Raise();
  }
  void OnPointerClick(PointerEvent& event) override;
  static void DeclareFields(Framework::Fields<Button> fields);
  static void DeclareMethods(Methods<Button> methods) { methods("Press", &Button::Press); }
};

}  // namespace Engine
