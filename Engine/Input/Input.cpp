#include "Engine/Input/Input.h"

#include <vector>

#include "Engine/Input/EventSystem.h"
#include "Engine/Input/Keyboard.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Engine {
namespace {

// Something that the player has done, as a window or a test has reported it.
struct Deed {
  enum { Move, Press, Release, Loss, Scroll, Key, Character } Kind;
  int Number = 0;  // of the finger, the key or the character
  Vector2 Vector;  // where the finger is, or how far the wheel was turned
};

std::vector<Deed> reported;   // since the last frame
std::vector<Deed> processed;  // in this frame
unsigned pressedKeys = 0;     // in this frame, with one bit for each key
bool wasTouched = false;

}  // namespace

// (0, 0) means that the player does nothing.
void InputAction::Set(Vector2 value) {
  const Vector2 before = _value;
  if (value == before) return;
  _value = value;
  if (before == Vector2{}) Started.Raise(*this);
  const bool hasEnded = value == Vector2{};
  (hasEnded ? Cancelled : Performed).Raise(*this);
}

void Input::MovePointer(Vector2 position, int finger) {
  if (finger == 0 || finger == 1) reported.push_back({Deed::Move, finger, position});
}

void Input::SetPressed(bool isPressed, int finger) {
  if (finger == 0 || finger == 1) reported.push_back({isPressed ? Deed::Press : Deed::Release, finger, {}});
}

void Input::LoseFingers() {
  for (const int finger : {0, 1}) reported.push_back({Deed::Loss, finger, {}});
}

void Input::Scroll(Vector2 notches) {
  reported.push_back({Deed::Scroll, 0, notches});
}

void Input::PressKey(Key key) {
  reported.push_back({Deed::Key, static_cast<int>(key), {}});
}

void Input::Type(std::string_view text) {
  const std::string valid = Framework::DecodeUtf8(text);  // a pasted text may contain anything
  for (std::string_view rest = valid; !rest.empty();) {
    reported.push_back({Deed::Character, static_cast<int>(Framework::TakeCharacter(rest)), {}});
  }
}

Signal<>& Input::Reading() {
  static Signal<> reading;
  return reading;
}

InputActions& Input::Actions() {
  static InputActions actions;
  return actions;
}

bool Input::WasPressed(Key key) {
  return pressedKeys >> static_cast<int>(key) & 1;
}

bool Input::WasTouched() {
  return wasTouched;
}

// Lets all touches and keys take effect that were reported since the last frame, in the same order.
void Input::Process() {
  Reading().Raise();
  InputActions& actions = Actions();
  pressedKeys = 0;
  wasTouched = false;
  Vector2 look, wheel;  // the sums of all movements in this frame

  // While the game reacts to this input, it may report new input itself. The new input belongs to the next frame.
  processed.clear();
  processed.swap(reported);
  for (const auto& [kind, number, vector] : processed) {
    const bool isFirstFinger = number == 0;
    InputAction& touch = isFirstFinger ? actions.Finger0Touch : actions.Finger1Touch;
    InputAction& position = isFirstFinger ? actions.Finger0Position : actions.Finger1Position;
    switch (kind) {
      case Deed::Move:
        if (isFirstFinger) look += vector - position.Value();
        position.Set(vector);
        EventSystem::Move(number, vector);
        break;
      case Deed::Press:
        if (touch.IsPressed()) break;
        if (isFirstFinger) {
          look = {};  // a finger that comes down somewhere else hasn't moved there
          wasTouched = true;
        }
        touch.Set({1, 0});
        EventSystem::Press(number);
        break;
      case Deed::Release:
      case Deed::Loss:
        if (!touch.IsPressed()) break;
        touch.Set({});
        EventSystem::Release(number, /*isLost=*/kind == Deed::Loss);
        break;
      case Deed::Scroll:
        wheel += vector;
        EventSystem::Scroll(vector);
        break;
      case Deed::Key:
        ProcessKey(static_cast<Key>(number));
        break;
      case Deed::Character:
        if (IKeyboardFocus* const focus = IKeyboardFocus::Current()) focus->OnTyped(static_cast<char32_t>(number));
        break;
    }
  }
  EventSystem::Rest();
  actions.Look.Set(look);
  actions.ScrollWheel.Set(wheel);
}

// If the player is typing into a text field, Escape only ends the typing, and closes no screen.
void Input::ProcessKey(Key key) {
  if (IKeyboardFocus* const focus = IKeyboardFocus::Current()) return focus->OnKey(key);

  pressedKeys |= 1u << static_cast<int>(key);
  if (key == Key::Escape) {
    InputAction& back = Actions().Back;
    back.Set({1, 0});  // pressed
    back.Set({});      // and let go at once
  }
}

// Forgets everything, for a new run of the game.
void Input::Reset() {
  reported.clear();
  pressedKeys = 0;
  wasTouched = false;
  InputActions& actions = Actions();
  for (InputAction* action : {&actions.Finger0Touch, &actions.Finger0Position, &actions.Finger1Touch,
                              &actions.Finger1Position, &actions.Look, &actions.ScrollWheel}) {
    action->_value = {};
  }
  EventSystem::Reset();
}

}  // namespace Engine
