#include "Zendrik.Scripts/Features/Chat/VirtualKeyboard.h"

#include "Engine/Application/Screen.h"
#include "Zendrik.Scripts/Features/Chat/ChatWindow.h"

namespace Zendrik::Game {
namespace {

// Used on devices that have a real keyboard, so there is nothing to show.
struct DefaultEditorVirtualKeyboard final : IVirtualKeyBoard {
  void ShowKeyboard() override {}
  ScreenData GetKeyboardScreenData() const override { return {}; }
};

// Moves the panel of the chat up while the keyboard of the device covers the lower part of the screen.
class ChatPanelVirtualKeyBoardController final : public IStateTickable<PathState> {
 public:
  ChatPanelVirtualKeyBoardController(ChatUIPresenter& chat, IVirtualKeyBoard& keyboard)
      : _chat(chat),
        _keyboard(keyboard),
        _clicks(chat.OnClickInputField.Listen(On<&IVirtualKeyBoard::ShowKeyboard>(&keyboard))) {}

  void StateTick() override {
    if (!_chat.ViewIsShowed().Value()) return;
    Engine::Rectangle& panel = *_chat.View()->ChatRectTransform;
    const auto [keyboardHeight, offset] = _keyboard.GetKeyboardScreenData();  // `offset` is space above the keyboard

    // The panel is as high as the screen, so the keyboard covers the same share of both.
    const float coveredShare = keyboardHeight / static_cast<float>(Engine::Screen::Size.Y);
    const float lift = panel.Area().Height() * coveredShare + offset;
    const bool hasMoved = std::abs(lift - panel.Position().Y) >= 0.01f;
    if (hasMoved) panel.SetPosition({0, lift});
  }

 private:
  ChatUIPresenter& _chat;
  IVirtualKeyBoard& _keyboard;
  Subscription _clicks;
};

const Services<DefaultEditorVirtualKeyboard, ChatPanelVirtualKeyBoardController> services;

}  // namespace
}  // namespace Zendrik::Game
