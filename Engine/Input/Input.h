#pragma once

#include <string_view>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Log/Log.h"

// What the player does with fingers and keys. A window, or a test, feeds it at any time; it takes effect, in order, at
// the input point of the next frame. Positions are pixels from the lower left corner of the screen.
//
//   Input::MovePointer({540, 200});
//   Input::SetPressed(true);
//
//   _back = Input::Actions().Back.Performed.Listen(On<&BackStack::Pop>(this));
namespace Engine {

enum class Key { Escape, Enter, Backspace, Delete, Left, Right, Home, End, SelectAll, Copy, Cut };

// A button, which is 1 in X while it is down, or a vector.
class InputAction {
 public:
  Vector2 Value() const { return _value; }
  bool IsPressed() const { return _value.X > 0; }

  // It leaves zero; it has a new value that isn't zero; it is back at zero.
  Signal<const InputAction&> Started, Performed, Cancelled;

 private:
  friend class Input;
  void Set(Vector2 value);

  Vector2 _value;
};

// The mouse and its left button are the first finger.
struct InputActions {
  InputAction Finger0Touch, Finger0Position, Finger1Touch, Finger1Position;
  InputAction Look;         // how far the first finger has moved in this frame
  InputAction ScrollWheel;  // notches in this frame, upwards
  InputAction Back;         // Escape, or the back key of a phone
};

class Input {
 public:
  // The finger is 0 or 1; others are passed over.
  static void MovePointer(Vector2 position, int finger = 0);
  static void SetPressed(bool isPressed, int finger = 0);
  // Whatever is down will not be heard of again: its press ends, and brings nothing about.
  static void LoseFingers();
  static void Scroll(Vector2 notches);
  static void PressKey(Key key);
  // Typed or pasted.
  static void Type(std::string_view text);
  // Raised first in each frame: the time for a window to feed what it has.
  static Signal<>& Reading();

  static InputActions& Actions();
  // In this frame.
  static bool WasPressed(Key key);
  // The first finger has come down in this frame; it may be up again.
  static bool WasTouched();

 private:
  friend class InterfaceSystem;
  static void Process();
  static void Reset();
};

}  // namespace Engine
