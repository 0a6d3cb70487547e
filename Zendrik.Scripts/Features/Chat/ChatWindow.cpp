#include "Zendrik.Scripts/Features/Chat/ChatWindow.h"

#include "Engine/Interface/Button.h"
#include "Engine/Log/Logger.h"
#include "Engine/Text/Localize.h"
#include "Orvane.Local.Shared/Chat/ChatText.h"
#include "Orvane.Local.Shared/Names/NicknameValidator.h"
#include "Zendrik.Scripts/Common/Texts/TextChecks.h"
#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Time/TimeModel.h"

namespace Zendrik::Game {
namespace {

const Register<ChatUIView> classes;
const Services<ChatUIPresenter> services;

}  // namespace

void ChatUIView::DeclareFields(Framework::Fields<ChatUIView> fields) {
  using Self = ChatUIView;
  MembersAfter<UIView, &Self::InputField, &Self::Title, &Self::ChannelButtons, &Self::ClanFeatureLock,
               &Self::SendButton, &Self::CloseButtons, &Self::ChatRectTransform, &Self::Feed>()(fields);
}

ChatUIPresenter::ChatUIPresenter(BlurController& blur, Shared::IUser& user, const ChatsData& chats, TimeModel& time,
                                 AnalyticsModel& analytics)
    : BlurSingletonUIPresenter(blur),
      _user(user),
      _chats(chats),
      _analytics(analytics),
      _selectedGroup(chats.ChatGroups.at(ChatsGroupType::Global)),
      _feed(BindChild(std::make_unique<ChatFeedUIPresenter>(user, time))),
      _antiSpam(time.UserNow()) {}

void ChatUIPresenter::OnSetView() {
  _feed.SetView(View()->Feed);
}

void ChatUIPresenter::ConnectInput(const ChatUIView& view) {
  view.InputField->AddValidator(*this);  // from now on, Validate is called for each character that the player types
  Listen(view.InputField->Submitted, [this](const std::string&) { Submit(); });
  Listen(view.InputField->Selected, [this] { OnClickInputField.Raise(); });
  OnClick(view.SendButton, [this] { Submit(); });
}

void ChatUIPresenter::Subscribe() {
  const ChatUIView& view = *View();
  // The channel's league isn't known until the server has sent the messages.
  Follow(_selectedGroup.ActiveChannel->CurrentLeague(), [this](const Shared::ChatLeagueDescription* league) {
    View()->Title->SetTerm(league ? "current_chat_title" : "chat_title");
  });
  view.ClanFeatureLock->Initialize(_user);  // shows whether the player can use the clan's channel
  _feed.Init(_selectedGroup);
  _feed.ShowView(/*useAnimation=*/false);

  ConnectInput(view);
  for (const Ref<Engine::Button>& button : view.CloseButtons) {
    OnClick(button, [this] { HideView(/*useAnimation=*/false); });
  }

  // Each button shows the messages of a group, which may consist of several channels. What the player writes still goes
  // to _selectedGroup. At present, there is only one group, with one channel.
  for (const ChatChannelButton& channel : view.ChannelButtons) {
    OnClick(channel.Button, [this, type = channel.Type] {
      if (_chats.ChatGroups.contains(type)) _feed.Init(_chats.ChatGroups.at(type));
    });
  }
}

void ChatUIPresenter::Unsubscribe() {
  View()->InputField->RemoveValidator(*this);
  View()->ClanFeatureLock->Clear();
  _feed.HideView(/*useAnimation=*/false);
}

// Called for each character that the player types. Returns the character that appears in the text field: '*' if the
// font doesn't have the typed one, or 0 if nothing is to appear.
char32_t ChatUIPresenter::Validate(std::string_view, std::size_t, char32_t added) {
  if (Shared::ChatText::IsControl(added)) return 0;
  return TextBeautifyHelper::Beautify(View()->InputField->Font(), added);
}

// A text that can't be read, for example because it has only spaces, is removed.
void ChatUIPresenter::Submit() {
  const std::string text = Shared::NicknameValidator::TrimSpaces(View()->InputField->Value());
  const bool isReadable = Shared::ChatText::IsReadable(text);

  // After too many messages, the text stays in the field, and can be sent a moment later. The log doesn't show it,
  // because the log also goes to the crash reporter.
  if (isReadable && _antiSpam.CheckSpam()) {
    Engine::Logger::LogWarning("Sending spam message: ***");
    return;
  }
  View()->InputField->SetText("");
  if (!isReadable) return;

  _antiSpam.CountMessage();
  _selectedGroup.ActiveChannel->Send(text);
  _analytics.SendChatMessage();
}

}  // namespace Zendrik::Game
