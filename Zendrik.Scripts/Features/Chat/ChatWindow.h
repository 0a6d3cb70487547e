/*
 * Takes what the player writes and shows the messages of one group at a time. A press of Enter and
 * a click on the send button end in the same Submit, which asks _antiSpam before it passes the
 * text to the active channel of _selectedGroup. The messages are drawn by a child presenter, which
 * is given its own part of the view in OnSetView.
 */
#pragma once

#include "Engine/Interface/InputField.h"
#include "Orvane.Local.Shared/Chat/ChatAntiSpam.h"
#include "Zendrik.Scripts/Features/Chat/ChatFeed.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Engine {
class Localize;
}

namespace Zendrik::Game {

class AnalyticsModel;
class FeatureLockView;
class TimeModel;

struct ChatChannelButton {
  Ref<Engine::Button> Button;
  ChatsGroupType Type = ChatsGroupType::Global;

  static constexpr Members<&ChatChannelButton::Button, &ChatChannelButton::Type> DeclareFields{};
};

struct ChatUIView : UIView {
  Ref<Engine::InputField> InputField;
  Ref<Engine::Localize> Title;
  std::vector<ChatChannelButton> ChannelButtons;
  Ref<FeatureLockView> ClanFeatureLock;
  Ref<Engine::Button> SendButton;
  std::vector<Ref<Engine::Button>> CloseButtons;
  Ref<Engine::Rectangle> ChatRectTransform;  // moves up when the keyboard of the device opens
  Ref<ChatFeedUIView> Feed;

  static void DeclareFields(Framework::Fields<ChatUIView> fields);
};

class ChatUIPresenter : public BlurSingletonUIPresenter<ChatUIView>,
                        public IStateDeActivatePopUpUIHandler<PathState>,
                        Engine::IInputValidator {
 public:
  ChatUIPresenter(BlurController& blur, Shared::IUser& user, const ChatsData& chats, TimeModel& time,
                  AnalyticsModel& analytics);

  Framework::Event<> OnClickInputField;  // raised when the player begins to write

  void OnDeactivate() override { HideView(false); }

 private:
  void OnSetView() override;
  void Subscribe() override;
  void ConnectInput(const ChatUIView& view);
  void Unsubscribe() override;
  char32_t Validate(std::string_view text, std::size_t charIndex, char32_t added) override;
  void Submit();

  Shared::IUser& _user;
  const ChatsData& _chats;
  AnalyticsModel& _analytics;
  // Refers into the map inside ChatsData, which therefore has to outlive this presenter.
  const ChatsGroup& _selectedGroup;
  // The constructor hands the feed over to BindChild, so this reference owns nothing.
  ChatFeedUIPresenter& _feed;
  // Lives as long as the presenter, so closing and reopening the window doesn't reset the count.
  Shared::ChatAntiSpam _antiSpam;
};

}  // namespace Zendrik::Game
