#include "Zendrik.Scripts/Features/Chat/VirtualKeyboard.h"

#include "Engine/Application/Screen.h"
#include "Zendrik.Scripts/Features/Chat/ChatWindow.h"

namespace Zendrik::Game {
namespace {

// For a device with keys.
struct DefaultEditorVirtualKeyboard final : IVirtualKeyBoard {
  void ShowKeyboard() override {}
  ScreenData GetKeyboardScreenData() const override { return {}; }
};

// Keeps the chat's panel above the keyboard.
class ChatPanelVirtualKeyBoardController final : public IStateTickable<PathState> {
 public:
  ChatPanelVirtualKeyBoardController(ChatUIPresenter& chat, IVirtualKeyBoard& keyboard)
      : _chat(chat),
        _keyboard(keyboard),
        _clicks(chat.OnClickInputField.Listen(On<&IVirtualKeyBoard::ShowKeyboard>(&keyboard))) {}

  void StateTick() override {
    if (!_chat.ViewIsShowed().Value()) return;
    Engine::Rectangle& panel = *_chat.View()->ChatRectTransform;
    const auto [height, offset] = _keyboard.GetKeyboardScreenData();
    const float lift = panel.Area().Height() * height / static_cast<float>(Engine::Screen::Size.Y) + offset;
    if (std::abs(lift - panel.Position().Y) >= 0.01f) panel.SetPosition({0, lift});
  }

 private:
  ChatUIPresenter& _chat;
  IVirtualKeyBoard& _keyboard;
  Subscription _clicks;
};

const Services<DefaultEditorVirtualKeyboard, ChatPanelVirtualKeyBoardController> services;

}  // namespace
}  // namespace Zendrik::Game
