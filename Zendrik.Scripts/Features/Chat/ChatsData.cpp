/*
 * Keeps the messages of each channel in memory and raises an event after each change, so that
 * listeners can already read the new state. A history from the server replaces _messages as a
 * whole. Messages written by the game are therefore held a second time in _systemMessages, from
 * which they are added again.
 */
#include "Zendrik.Scripts/Features/Chat/ChatsData.h"

#include <cmath>

#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Chat/ChatMessages.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Time/TimeModel.h"

namespace Zendrik::Game {
namespace {

const Services<ChatsData> services;

}  // namespace

ChatMessage ChatMessage::Of(const Shared::ChatMessageData& message) {
  return {PlayerCard::Of(message.User), message.Body.Value().value_or(""), message.Ts.Value()};
}

ChatChannel::ChatChannel(const TimeModel& time) : _now(time.UserNow()) {}

void ChatChannel::ReceiveMessage(const ChatMessage& message) {
  // FetchHistory doesn't cut the list, so more than one message may have to go: 50 from the server
  // and 1 notice make 51, and the next message removes two.
  _messages.push_back(message);
  while (_messages.size() > MaxMessages) _messages.pop_front();
  OnReceiveMessage.Raise(message);
}

void ChatChannel::FetchHistory(const Shared::ChatHistoryData& history) {
  _messages.clear();
  CheckChangeLeague(history.League.Value());  // may add a message of the game to _systemMessages
  for (const Shared::ChatMessageData& message : history.Messages) _messages.push_back(ChatMessage::Of(message));
  // Has to follow CheckChangeLeague, or a notice that it has just written would be missing until
  // the next history.
  _messages.insert(_messages.end(), _systemMessages.begin(), _systemMessages.end());
  OnFetchHistory.Raise();
}

void ChatChannel::UpdateHistory(const PlayerCard& user) {
  for (ChatMessage& message : _messages) {
    if (message.User.PublicId == user.PublicId) message.User = user;
  }
  OnUserDataUpdated.Raise(user);
}

void ChatChannel::ReceiveRestartServerMessage(std::int64_t ts) {
  constexpr double millisecondsPerMinute = 60'000;
  // With 410,000 ms left, 6.83 is rounded to 7. A time in the past gives 0 and not a negative
  // number.
  const double minutesLeft = std::nearbyint((static_cast<double>(ts) - _now.Get()) / millisecondsPerMinute);
  const std::string count = std::to_string(Framework::ToInteger(std::max(minutesLeft, 0.0)));
  ReceiveMessage(CreateSystemMessage(Engine::Localization::Translate("system_message_reboot_server", {{"0", count}})));
}

// Each league, which is a range of scores, can have a chat of its own.
void ChatChannel::CheckChangeLeague(const Shared::ChatLeagueDescription* league) {
  // Compares addresses, not contents. The first league after null counts as a change too.
  if (league == _currentLeague.Value()) return;
  _currentLeague.SetValue(league);

  // The chat keeps only the message about the latest change.
  if (_changeNotice) _systemMessages.erase(_systemMessages.begin() + static_cast<std::ptrdiff_t>(*_changeNotice));
  CreateSystemMessage(Engine::Localization::Translate("system_message_change_chat"));
  // If the old notice was at 0 and a restart message at 1, the restart message moves to 0 and this
  // becomes 1.
  _changeNotice = _systemMessages.size() - 1;
}

const ChatMessage& ChatChannel::CreateSystemMessage(std::string body) {
  // The id 0 is what makes IsSystem return true.
  const PlayerCard system{0, Engine::Localization::Translate("system_message_title"), "", 0};
  return _systemMessages.emplace_back(system, std::move(body), Framework::ToInteger(_now.Get()));
}

void GeneralChatChannel::Send(std::string body) {
  _commands.Send<Shared::SendChatMessageRequest>(std::move(body));
}

std::vector<ChatMessage> ChatsGroup::GetMessages() const {
  std::vector<ChatMessage> messages;
  for (const ChatChannel* channel : Channels) std::ranges::copy(channel->GetHistory(), std::back_inserter(messages));
  // Messages with the same time stay in the order of their channels.
  std::ranges::stable_sort(messages, {}, &ChatMessage::Ts);
  return messages;
}

}  // namespace Zendrik::Game
