#pragma once

#include "Engine/Input/Input.h"
#include "Engine/Objects/Entity.h"

namespace Engine {

// A component that gets what the player types, such as a text field. Only one component has the focus at a time, and it
// loses the focus when the player presses something else.
class IKeyboardFocus {
 public:
  virtual ~IKeyboardFocus() = default;
  virtual void OnTyped(char32_t character) = 0;
  virtual void OnKey(Key key) = 0;
  virtual void OnFocusLost() = 0;

  static IKeyboardFocus* Current();  // null if there is none
  // With null, nobody gets what the player types.
  static void Give(IKeyboardFocus* focus);
};

}  // namespace Engine
