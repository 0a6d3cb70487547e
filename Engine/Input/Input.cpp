#include "Engine/Input/Input.h"

#include <vector>

#include "Engine/Input/EventSystem.h"
#include "Engine/Input/Keyboard.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Engine {
namespace {

struct Fed {
  enum { Move, Press, Release, Loss, Scroll, Key, Character } Kind;
  int Number = 0;  // of the finger, the key or the character
  Vector2 Vector;
};

std::vector<Fed> fed, processed;
unsigned pressedKeys = 0;
bool wasTouched = false;

}  // namespace

void InputAction::Set(Vector2 value) {
  const Vector2 before = _value;
  if (value == before) return;
  _value = value;
  if (before == Vector2{}) Started.Raise(*this);
  (value == Vector2{} ? Cancelled : Performed).Raise(*this);
}

void Input::MovePointer(Vector2 position, int finger) {
  if (finger == 0 || finger == 1) fed.push_back({Fed::Move, finger, position});
}

void Input::SetPressed(bool isPressed, int finger) {
  if (finger == 0 || finger == 1) fed.push_back({isPressed ? Fed::Press : Fed::Release, finger, {}});
}

void Input::LoseFingers() {
  for (const int finger : {0, 1}) fed.push_back({Fed::Loss, finger, {}});
}

void Input::Scroll(Vector2 notches) {
  fed.push_back({Fed::Scroll, 0, notches});
}

void Input::PressKey(Key key) {
  fed.push_back({Fed::Key, static_cast<int>(key), {}});
}

void Input::Type(std::string_view text) {
  const std::string valid = Framework::DecodeUtf8(text);
  for (std::string_view rest = valid; !rest.empty();) {
    fed.push_back({Fed::Character, static_cast<int>(Framework::TakeCharacter(rest)), {}});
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

void Input::Process() {
  Reading().Raise();
  InputActions& actions = Actions();
  pressedKeys = 0;
  wasTouched = false;
  Vector2 look, wheel;
  processed.clear();
  processed.swap(fed);  // what handlers feed is for the next frame
  for (const auto& [kind, number, vector] : processed) {
    InputAction& touch = number == 0 ? actions.Finger0Touch : actions.Finger1Touch;
    InputAction& position = number == 0 ? actions.Finger0Position : actions.Finger1Position;
    IKeyboardFocus* const focus = IKeyboardFocus::Current();
    switch (kind) {
      case Fed::Move:
        if (number == 0) look += vector - position.Value();
        position.Set(vector);
        EventSystem::Move(number, vector);
        break;
      case Fed::Press:
        if (touch.IsPressed()) break;
        if (number == 0) look = {};  // a finger that comes down somewhere else hasn't moved there
        wasTouched |= number == 0;
        touch.Set({1, 0});
        EventSystem::Press(number);
        break;
      case Fed::Release:
      case Fed::Loss:
        if (!touch.IsPressed()) break;
        touch.Set({});
        EventSystem::Release(number, kind == Fed::Loss);
        break;
      case Fed::Scroll:
        wheel += vector;
        EventSystem::Scroll(vector);
        break;
      case Fed::Key:
        // Whoever is typed into has the keys alone: Escape ends the typing, and closes no screen.
        if (focus) {
          focus->OnKey(static_cast<Key>(number));
          break;
        }
        pressedKeys |= 1u << number;
        if (static_cast<Key>(number) == Key::Escape) {
          actions.Back.Set({1, 0});
          actions.Back.Set({});
        }
        break;
      case Fed::Character:
        if (focus) focus->OnTyped(static_cast<char32_t>(number));
        break;
    }
  }
  EventSystem::Rest();
  actions.Look.Set(look);
  actions.ScrollWheel.Set(wheel);
}

void Input::Reset() {
  fed.clear();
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
