#pragma once

namespace Zendrik::Game {

// The keyboard on the screen of a device that has no other. A service of the session.
class IVirtualKeyBoard {
 public:
  struct ScreenData {
    float Height = 0;  // in pixels
    float Offset = 0;  // the room above it, in the units of the interface
  };

  virtual ~IVirtualKeyBoard() = default;
  virtual void ShowKeyboard() = 0;
  // Both are 0 while it is closed.
  virtual ScreenData GetKeyboardScreenData() const = 0;
};

}  // namespace Zendrik::Game
