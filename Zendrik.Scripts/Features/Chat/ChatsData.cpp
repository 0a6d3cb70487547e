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

// Adds a message to the channel. If there are too many, the oldest is removed.
void ChatChannel::ReceiveMessage(const ChatMessage& message) {
  _messages.push_back(message);
  while (_messages.size() > MaxMessages) _messages.pop_front();
  OnReceiveMessage.Raise(message);
}

// Replaces all messages by those that the server has sent. The messages of the game itself follow at the end.
void ChatChannel::FetchHistory(const Shared::ChatHistoryData& history) {
  _messages.clear();
  CheckChangeLeague(history.League.Value());  // may add a message of the game to _systemMessages
  for (const Shared::ChatMessageData& message : history.Messages) _messages.push_back(ChatMessage::Of(message));
  _messages.insert(_messages.end(), _systemMessages.begin(), _systemMessages.end());
  OnFetchHistory.Raise();
}

// Called when a player has a new name, picture or power. Updates all messages of this player.
void ChatChannel::UpdateHistory(const PlayerCard& user) {
  for (ChatMessage& message : _messages) {
    if (message.User.PublicId == user.PublicId) message.User = user;
  }
  OnUserDataUpdated.Raise(user);
}

// Adds a message that says in how many minutes the server will restart. `ts` is the time of the restart.
void ChatChannel::ReceiveRestartServerMessage(std::int64_t ts) {
  constexpr double millisecondsPerMinute = 60'000;
  const double minutesLeft = std::nearbyint((static_cast<double>(ts) - _now.Get()) / millisecondsPerMinute);
  const std::string count = std::to_string(Framework::ToInteger(std::max(minutesLeft, 0.0)));
  ReceiveMessage(CreateSystemMessage(Engine::Localization::Translate("system_message_reboot_server", {{"0", count}})));
}

// Players with similar scores form a league, and chat only with each other. Called when the server has sent the league
// of this channel. If the player has come into another league, a message in the chat says so.
void ChatChannel::CheckChangeLeague(const Shared::ChatLeagueDescription* league) {
  if (league == _currentLeague.Value()) return;
  _currentLeague.SetValue(league);

  // The chat keeps only the message about the latest change. _changeNotice is the index of this message.
  if (_changeNotice) _systemMessages.erase(_systemMessages.begin() + static_cast<std::ptrdiff_t>(*_changeNotice));
  CreateSystemMessage(Engine::Localization::Translate("system_message_change_chat"));
  _changeNotice = _systemMessages.size() - 1;
}

// Adds a message of the game itself to _systemMessages.
const ChatMessage& ChatChannel::CreateSystemMessage(std::string body) {
  const PlayerCard system{0, Engine::Localization::Translate("system_message_title"), "", 0};
  return _systemMessages.emplace_back(system, std::move(body), Framework::ToInteger(_now.Get()));
}

void GeneralChatChannel::Send(std::string body) {
  _commands.Send<Shared::SendChatMessageRequest>(std::move(body));
}

// Returns the messages of all channels in this group, the oldest first.
std::vector<ChatMessage> ChatsGroup::GetMessages() const {
  std::vector<ChatMessage> messages;
  for (const ChatChannel* channel : Channels) std::ranges::copy(channel->GetHistory(), std::back_inserter(messages));
  std::ranges::stable_sort(messages, {}, &ChatMessage::Ts);
  return messages;
}

}  // namespace Zendrik::Game
