/*
 * Shows the messages of a group of chat channels as one scrolling list and keeps it up to date as
 * the channels report changes. Init stores the group that Subscribe reads, so it has to come
 * first. Messages from the history and new ones both go through Add, which copies a template into
 * the scroll content and records the copies in `_entries`, oldest first. Updates of names, date
 * lines and the removal of old messages all work from that list.
 */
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
  // A message of the game itself has no label for the name, so the name is put before the text.
  const std::string text = Nickname ? message.Body : message.User.Name + " " + message.Body;
  Body->SetText(TextBeautifyHelper::Beautify(Body->Font(), text));
}

void ChatMessageUIView::SetUserInfo(const PlayerCard& user) const {
  // Besides skipping messages without a sender's label, this check guards the lines below: a
  // template that has `Nickname` must have `PowerScore` and `Avatar` too.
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
  if (ViewIsShowed().Value()) ShowView(/*useAnimation=*/false);
}

void ChatFeedUIPresenter::Subscribe() {
  for (ChatChannel* channel : _group->Channels) {
    // The whole list is rebuilt, because it shows the messages of the entire group and not just
    // those of this channel.
    Listen(channel->OnFetchHistory, [this] { ShowMessages(); });
    Listen(channel->OnUserDataUpdated, [this](const PlayerCard& user) {
      for (const Entry& entry : _entries) {
        if (entry.Sender == user.PublicId) entry.View->SetUserInfo(user);
      }
    });
    Listen(channel->OnReceiveMessage, [this](const ChatMessage& message) { OnReceiveMessage(message); });
  }
  ShowMessages();
}

void ChatFeedUIPresenter::OnReceiveMessage(const ChatMessage& message) {
  const bool isOwn = message.User.PublicId == _user.PublicId().Value();
  if (IsNearEnd() || isOwn) {
    Add(message);
    return ScrollToEnd();
  }

  // The player is reading older messages. These must stay in their place, even if the oldest one is removed above them.
  Engine::Rectangle& content = *View()->Scroll->Content();
  // Add puts a message after its date and time lines, so this object is the newest message itself.
  // Add removes entries only from the front, which makes it a usable reference point.
  const Engine::Object& last = *_entries.back().Objects.back();
  const float before = last.Local().Position.Y;
  Add(message);
  Engine::Layout::RebuildNow(content);
  // If a removed message moves `last` from -900 to -820, the content goes from 500 to 420, and
  // `last` stays at -400 in the view.
  content.SetPosition(content.Position() + Engine::Vector2{0, before - last.Local().Position.Y});
}

// Has to be asked before the new message is added, since that changes the height. With a list of
// 2000 and a view of 800, the limit is 960: at position 1100, 900 remain and the result is true;
// at 1000 it is false.
bool ChatFeedUIPresenter::IsNearEnd() const {
  const Engine::ScrollView& scroll = *View()->Scroll;
  const float listHeight = scroll.Content()->Area().Height();
  const float hiddenAbove = scroll.Content()->Position().Y;
  const float visibleAndBelow = listHeight - hiddenAbove;
  const float viewHeight = scroll.Viewport().Area().Height();
  return visibleAndBelow < 1.2f * viewHeight;  // less than 0.2 of the height is hidden below
}

void ChatFeedUIPresenter::ShowMessages() {
  KeepLast(0);
  for (ChatMessage& message : _group->GetMessages()) Add(std::move(message));
  ScrollToEnd();
}

void ChatFeedUIPresenter::Add(ChatMessage message) {
  const ChatFeedUIView& view = *View();
  Entry entry{message.User.PublicId, message.Ts, {}, {}};
  // Must run before the message is copied, so that the lines stand above it, and before the entry
  // is stored, because `_entries.back()` still has to be the previous message.
  AddDateAndTime(entry);

  // The player's own messages show the present name and picture, even if the server doesn't know them yet.
  const bool isOwn = !message.IsSystem() && message.User.PublicId == _user.PublicId().Value();
  if (isOwn) message.User = PlayerCard::Of(_user);

  Ref<Engine::Object> messageTemplate = view.PlayerMessageTemplate;
  if (isOwn) messageTemplate = view.LocalPlayerMessageTemplate;
  if (message.IsSystem()) messageTemplate = view.SystemMessageTemplate;
  entry.View = AddCopyOf(messageTemplate, entry).Find<ChatMessageUIView>();
  entry.View->Init(message);

  _entries.push_back(std::move(entry));
  KeepLast(ChatChannel::MaxMessages);
}

void ChatFeedUIPresenter::AddDateAndTime(Entry& entry) const {
  const ChatFeedUIView& view = *View();
  const Entry* const before = _entries.empty() ? nullptr : &_entries.back();

  const std::string date = LocalTime(entry.Ts, "chat_date_format");
  // Compares the formatted local dates, so messages at 23:59 and 00:01 are separated by a date
  // even though only two minutes have passed.
  const bool isNewDate = !before || date != LocalTime(before->Ts, "chat_date_format");
  if (isNewDate) AddCopyOf(view.TimePanelTemplate, entry).Find<Engine::Text>()->SetText(date);

  // Timestamps are in milliseconds: a delay of 300 means a gap of 300000 or more. They are
  // subtracted as integers first, because a float would round a present-day timestamp by up to a
  // minute.
  const bool isAfterPause = !before || static_cast<float>(entry.Ts - before->Ts) >= view.TimePanelDelayInSeconds * 1000;
  if (isAfterPause) {
    const std::string time = LocalTime(entry.Ts, "chat_time_format");
    AddCopyOf(view.TimePanelTemplate, entry).Find<Engine::Text>()->SetText(time);
  }
}

// The copy belongs to this entry, and is removed together with it.
Engine::Object& ChatFeedUIPresenter::AddCopyOf(const Ref<Engine::Object>& source, Entry& entry) const {
  return *entry.Objects.emplace_back(View()->Scroll->Content()->Owner().AddChild(source->Clone()));
}

// The text with the key `formatTerm` gives the format: "%H:%M" gives "14:05".
std::string ChatFeedUIPresenter::LocalTime(std::int64_t ts, std::string_view formatTerm) const {
  const std::time_t seconds = _time.ToDeviceDate(ts) / 1000;
  std::tm time{};
  localtime_r(&seconds, &time);
  char text[64];
  // If the text doesn't fit, strftime returns 0 and leaves the buffer undefined; using the length
  // then gives an empty string.
  const std::size_t length = std::strftime(text, sizeof text, Translate(formatTerm).c_str(), &time);
  return {text, length};
}

void ChatFeedUIPresenter::KeepLast(std::size_t count) {
  while (_entries.size() > count) {
    for (const Ref<Engine::Object>& object : _entries.front().Objects) {
      if (!object) continue;
      object->SetActive(false);  // because Destroy takes effect only at the end of the frame
      Destroy(*object);
    }
    _entries.pop_front();
  }
}

void ChatFeedUIPresenter::ScrollToEnd() const {
  Engine::ScrollView& scroll = *View()->Scroll;
  // The end depends on the content's height, so the layout must include the latest messages before
  // the position is set.
  Engine::Layout::RebuildNow(*scroll.Content());
  scroll.SetNormalizedPosition({0, 0});
}

}  // namespace Zendrik::Game
