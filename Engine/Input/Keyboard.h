#pragma once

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

}  // namespace Engine
