#pragma once

#include <string>
#include <string_view>

#include "Engine/Input/Input.h"
#include "Engine/Objects/Entity.h"

namespace Engine {

// A component that takes what is typed while it has the focus. A press on anything else takes the focus away.
class IKeyboardFocus {
 public:
  virtual ~IKeyboardFocus() = default;
  virtual void OnTyped(char32_t character) = 0;
  virtual void OnKey(Key key) = 0;
  virtual void OnFocusLost() = 0;

  // Null when nobody has it.
  static IKeyboardFocus* Current();
  static void Give(IKeyboardFocus* focus);
};

// Asks for a line of text outside any screen: a bar at the lower edge shows what is typed. Enter ends it as done;
// Escape, or a press elsewhere, as cancelled.
class OnScreenKeyboard {
 public:
  enum class State { Visible, Done, Cancelled };

  // A limit of 0 is none.
  static void Open(std::string_view text = {}, int characterLimit = 0);
  static void Hide();
  static State Status();
  static bool IsVisible() { return Status() == State::Visible; }
  // Also after it has closed.
  static std::string Text();
  // In pixels; 0 while it is closed.
  static float Height();
};

}  // namespace Engine
