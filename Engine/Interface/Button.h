#pragma once

#include "Engine/Classes/AuthoredEvent.h"
#include "Engine/Input/Pointer.h"
#include "Engine/Interface/Rectangle.h"

namespace Engine {

// The base of all that can be pressed, such as buttons. It can be pressed anywhere in its rectangle. If "Sink" isn't 0,
// it is darker while it is pressed, and lies as many units lower as "Sink" says. If it isn't interactable, it is drawn
// in grey together with all that lies below it, unless "Greys" is false.
class Selectable : public InterfaceComponent, public IPointerDownHandler, public IPointerUpHandler {
 public:
  // This isn't enough to know whether the player can press the widget: use CanBeUsed for that.
  bool IsInteractable() const { return _interactable; }
  void SetInteractable(bool isInteractable) { _interactable = isInteractable; }
  // Returns true if the player can press it now: it is active, and neither SetInteractable nor a CanvasGroup above it
  // has switched it off.
  bool CanBeUsed() const;

  bool IsGrey() const { return _greys && !_interactable; }
  // How many units lower than usual the widget is drawn.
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

class Button : public Selectable, public IPointerClickHandler {
 public:
  AuthoredEvent<> Clicked;

  // Content can name this method, so that another object presses the button.
  void Press() {
    if (CanBeUsed()) Clicked.Raise();
  }
  void OnPointerClick(PointerEvent& event) override;
  static void DeclareFields(Framework::Fields<Button> fields);
  static void DeclareMethods(Methods<Button> methods) { methods("Press", &Button::Press); }
};

}  // namespace Engine
