#pragma once

#include "Engine/Classes/AuthoredEvent.h"
#include "Engine/Input/Pointer.h"
#include "Engine/Interface/Rectangle.h"

namespace Engine {

// What the player can press, anywhere in its rectangle. While its own flag forbids that, it is drawn grey with all that
// lies below it, unless "Greys" is off; "GreysAfter" lets it stay as it is for so many seconds, where short blocks
// would make it flicker. While it is pressed or kept down, it is drawn darker and lower by "Sink".
class Selectable : public InterfaceComponent, public IPointerDownHandler, public IPointerUpHandler {
 public:
  // Its own flag.
  bool IsInteractable() const { return _interactable; }
  void SetInteractable(bool isInteractable);
  // It is active, and neither its flag nor a canvas group forbids it.
  bool CanBeUsed() const;

  bool IsGrey() const;
  // Until what it has been pressed for can be done. Its "WaitSign" shows that long.
  void KeepDown(bool isKeptDown);
  // How far it is sunk now.
  float Sunk() const { return _isKeptDown || (_press && !_press->IsDragging) ? _sink : 0; }

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Selectable> fields);

 private:
  bool _interactable = true, _greys = true, _isKeptDown = false;
  float _sink = 0, _greysAfter = 0;
  double _blockedAt = 0;
  Ref<Object> _waitSign;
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
