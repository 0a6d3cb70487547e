#include "Zendrik.Scripts/Features/Chat/ChatFeed.h"

#include <ctime>

#include "Engine/Interface/Image.h"
#include "Engine/Interface/Layout.h"
#include "Engine/Interface/ScrollView.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/World.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Common/Texts/TextChecks.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"
#include "Zendrik.Scripts/Session/Time/TimeModel.h"

namespace Zendrik::Game {
namespace {

const Register<ChatMessageUIView, ChatFeedUIView> classes;

}  // namespace

void ChatMessageUIView::DeclareFields(Framework::Fields<ChatMessageUIView> fields) {
  using Self = ChatMessageUIView;
  MembersAfter<UIView, &Self::Nickname, &Self::Body, &Self::PowerScore, &Self::Avatar>()(fields);
}

void ChatMessageUIView::Init(const ChatMessage& message) const {
  SetUserInfo(message.User);
  Body->SetText(TextBeautifyHelper::Beautify(Body->Font(), (Nickname ? "" : message.User.Name + " ") + message.Body));
}

void ChatMessageUIView::SetUserInfo(const PlayerCard& user) const {
  if (!Nickname) return;
  Nickname->SetText(user.Name);
  PowerScore->SetText(std::to_string(user.PowerScore));
  ShowAvatar(*Avatar, user.AvatarId);
}

void ChatFeedUIView::DeclareFields(Framework::Fields<ChatFeedUIView> fields) {
  using Self = ChatFeedUIView;
  MembersAfter<UIView, &Self::Scroll, &Self::LocalPlayerMessageTemplate, &Self::PlayerMessageTemplate,
               &Self::SystemMessageTemplate, &Self::TimePanelTemplate, &Self::TimePanelDelayInSeconds>()(fields);
}

void ChatFeedUIPresenter::Init(const ChatsGroup& group) {
  _group = &group;
  if (ViewIsShowed().Value()) ShowView(false);
}

void ChatFeedUIPresenter::Subscribe() {
  for (ChatChannel* channel : _group->Channels) {
    Listen(channel->OnFetchHistory, [this] { ShowMessages(); });
    Listen(channel->OnUserDataUpdated, [this](const PlayerCard& user) {
      for (const Entry& entry : _entries) {
        if (entry.Sender == user.PublicId) entry.View->SetUserInfo(user);
      }
    });
    Listen(channel->OnReceiveMessage, [this](const ChatMessage& message) {
      // Whoever reads further up is left there, unless the message is their own.
      Engine::ScrollView& scroll = *View()->Scroll;
      const float below = scroll.Content()->Area().Height() - scroll.Content()->Position().Y;
      const bool follows = below < 1.2f * scroll.Viewport().Area().Height();
      Add(message);
      if (follows || message.User.PublicId == _user.PublicId().Value()) ScrollToEnd();
    });
  }
  ShowMessages();
}

void ChatFeedUIPresenter::ShowMessages() {
  KeepLast(0);
  for (ChatMessage& message : _group->GetMessages()) Add(std::move(message));
  ScrollToEnd();
}

void ChatFeedUIPresenter::Add(ChatMessage message) {
  const ChatFeedUIView& view = *View();
  Entry entry{message.User.PublicId, message.Ts, {}, {}};
  const auto add = [&](const Ref<Engine::Object>& source) -> Engine::Object& {
    return *entry.Objects.emplace_back(view.Scroll->Content()->Owner().AddChild(source->Clone()));
  };

  const std::string date = LocalTime(message.Ts, "chat_date_format");
  if (_entries.empty() || date != LocalTime(_entries.back().Ts, "chat_date_format")) {
    add(view.TimePanelTemplate).Find<Engine::Text>()->SetText(date);
  }
  if (_entries.empty() || static_cast<float>(message.Ts - _entries.back().Ts) >= view.TimePanelDelayInSeconds * 1000) {
    add(view.TimePanelTemplate).Find<Engine::Text>()->SetText(LocalTime(message.Ts, "chat_time_format"));
  }

  const bool isOwn = !message.IsSystem() && message.User.PublicId == _user.PublicId().Value();
  if (isOwn) message.User = PlayerCard::Of(_user);
  const auto& source = isOwn                ? view.LocalPlayerMessageTemplate
                       : message.IsSystem() ? view.SystemMessageTemplate
                                            : view.PlayerMessageTemplate;
  entry.View = add(source).Find<ChatMessageUIView>();
  entry.View->Init(message);
  _entries.push_back(std::move(entry));
  KeepLast(ChatChannel::MaxMessages);
}

std::string ChatFeedUIPresenter::LocalTime(std::int64_t ts, std::string_view formatTerm) const {
  const std::time_t seconds = _time.ToDeviceDate(ts) / 1000;
  std::tm time{};
  localtime_r(&seconds, &time);
  char text[64];
  return {text, std::strftime(text, sizeof text, Translate(formatTerm).c_str(), &time)};
}

void ChatFeedUIPresenter::KeepLast(std::size_t count) {
  for (; _entries.size() > count; _entries.pop_front()) {
    for (const Ref<Engine::Object>& object : _entries.front().Objects) {
      if (!object) continue;
      object->SetActive(false);
      Destroy(*object);
    }
  }
}

void ChatFeedUIPresenter::ScrollToEnd() const {
  Engine::ScrollView& scroll = *View()->Scroll;
  Engine::Layout::RebuildNow(*scroll.Content());
  scroll.SetNormalizedPosition({0, 0});
}

}  // namespace Zendrik::Game
