#pragma once

#include <string_view>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Log/Log.h"

// What the player does with fingers and keys. A window or a test reports it at any time. It takes effect at the
// beginning of the next frame, in the same order. Positions are counted in pixels from the lower left corner of the
// screen.
//
//   Input::MovePointer({540, 200});
//   Input::SetPressed(true);
//
//   _back = Input::Actions().Back.Performed.Listen(On<&BackStack::Pop>(this));
namespace Engine {

enum class Key { Escape, Enter, Backspace, Delete, Left, Right, Home, End, SelectAll, Copy, Cut };

// Something that the player can do. Its value is a direction or a position. For a button, X is 1 while it is pressed,
// and 0 otherwise.
class InputAction {
 public:
  Vector2 Value() const { return _value; }
  bool IsPressed() const { return _value.X > 0; }

  // `Started` is raised when the value changes from zero to something else. `Performed` is raised for each new value
  // that isn't zero, also right after `Started`. `Cancelled` is raised when the value is zero again.
  Signal<const InputAction&> Started, Performed, Cancelled;

 private:
  friend class Input;
  void Set(Vector2 value);

  Vector2 _value;
};

// The mouse counts as the first finger, and its left button as the touch.
struct InputActions {
  InputAction Finger0Touch, Finger0Position, Finger1Touch, Finger1Position;
  InputAction Look;         // how far the first finger has moved in this frame
  InputAction ScrollWheel;  // how far the mouse wheel was turned in this frame; upwards is positive
  InputAction Back;         // Escape, or the back key of a phone
};

class Input {
 public:
  // 0 is the first finger, and 1 the second. Other numbers are ignored.
  static void MovePointer(Vector2 position, int finger = 0);
  static void SetPressed(bool isPressed, int finger = 0);
  // Call this if the window can't follow the fingers any more, so that nobody will report when they are lifted. All
  // touches end without effect.
  static void LoseFingers();
  static void Scroll(Vector2 notches);
  static void PressKey(Key key);
  static void Type(std::string_view text);  // text that was typed or pasted
  // Raised at the very beginning of each frame, so that a window can report what the player has done.
  static Signal<>& Reading();

  static InputActions& Actions();
  // Keys that are typed into a text field don't count.
  static bool WasPressed(Key key);
  // True if the first finger was put down in the current frame, even if it has been lifted again already.
  static bool WasTouched();

 private:
  friend class InterfaceSystem;
  static void Process();
  static void ProcessKey(Key key);
  static void Reset();
};

}  // namespace Engine
