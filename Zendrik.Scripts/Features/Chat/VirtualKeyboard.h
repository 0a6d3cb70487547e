#pragma once

namespace Zendrik::Game {

// The keyboard that a phone shows on its screen.
class IVirtualKeyBoard {
 public:
  struct ScreenData {
    float Height = 0;  // in pixels
    float Offset = 0;  // extra space between the keyboard and the chat, in the units of the interface
  };

  virtual ~IVirtualKeyBoard() = default;
  virtual void ShowKeyboard() = 0;
  // Both numbers are 0 while the keyboard is closed.
  virtual ScreenData GetKeyboardScreenData() const = 0;
};

}  // namespace Zendrik::Game
