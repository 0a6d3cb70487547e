#pragma once

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Chat/ChatsData.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"

namespace Zendrik::Game {

class AnalyticsModel;
class ButtonsInteractableController;
class ChatUIPresenter;
class FlaggedButton;
class MapBtnUIPresenter;
class UIManager;

// Shows who has written a message, and as much of its text as fits into one line.
struct PreviewChatMessageUIView : UIView {
  Ref<Engine::Text> Nickname, Body;
  Engine::Color LocalPlayerColor, OtherPlayerColor, SystemColor;

  void Init(const ChatMessage& message, bool isOwn) const;

  static void DeclareFields(Framework::Fields<PreviewChatMessageUIView> fields);
};

struct ChatPreviewUIView : UIView {
  Ref<FlaggedButton> Strip;
  Ref<PreviewChatMessageUIView> Message;

  static void DeclareFields(Framework::Fields<ChatPreviewUIView> fields);
};

// The line above the bottom panel that shows the newest message. A tap on it opens the chat. After the tutorial, the
// line appears and disappears together with the map button.
class ChatPreviewUIPresenter : public SingletonUIPresenter<ChatPreviewUIView>, public IAvailableForPopupView {
 public:
  ChatPreviewUIPresenter(const ChatsData& chats, Shared::IUser& user, ChatUIPresenter& chat,
                         MapBtnUIPresenter& mapButton, UIManager& uiManager, ButtonsInteractableController& buttons,
                         AnalyticsModel& analytics);

 private:
  bool HideOnBackButton() const override { return false; }
  void OnSetView() override;
  void Subscribe() override;
  void FollowHud();
  void ShowLastMessage();

  const ChatsGroup& _group;
  Shared::IUser& _user;
  ChatUIPresenter& _chat;
  MapBtnUIPresenter& _mapButton;
  ButtonsInteractableController& _buttons;
  AnalyticsModel& _analytics;
  Shared::SharedDataObserver _tutorial, _name;
};

}  // namespace Zendrik::Game
