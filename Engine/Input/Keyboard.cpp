#include "Engine/Input/Keyboard.h"

#include <utility>

namespace Engine {
namespace {

Ref<IKeyboardFocus> keyboardFocus;

}  // namespace

IKeyboardFocus* IKeyboardFocus::Current() {
  return keyboardFocus.Get();
}

void IKeyboardFocus::Give(IKeyboardFocus* focus) {
  IKeyboardFocus* const before = std::exchange(keyboardFocus, focus).Get();
  if (before && before != focus) before->OnFocusLost();
}

}  // namespace Engine
