#include "Engine/Input/Keyboard.h"

namespace Engine {
namespace {

Ref<IKeyboardFocus> keyboardFocus;

}  // namespace

IKeyboardFocus* IKeyboardFocus::Current() {
  return keyboardFocus.Get();
}

void IKeyboardFocus::Give(IKeyboardFocus* focus) {
  // The focus changes first, because OnFocusLost may ask who has it.
  IKeyboardFocus* const before = keyboardFocus.Get();
  keyboardFocus = focus;
  if (before && before != focus) before->OnFocusLost();
}

}  // namespace Engine
