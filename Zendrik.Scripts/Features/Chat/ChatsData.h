#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "Orvane.Framework/Time/Now.h"
#include "Orvane.Local.Shared/Chat/ChatLeagues.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Features/Avatars/PlayerCard.h"

namespace Zendrik::Shared {
struct ChatHistoryData;
struct ChatMessageData;
}  // namespace Zendrik::Shared

// ChatEventsHandleController fills the channels when the server sends something.
namespace Zendrik::Game {

class CommandManagerModel;
class TimeModel;

struct ChatMessage {
  PlayerCard User;
  std::string Body;
  std::int64_t Ts = 0;

  static ChatMessage Of(const Shared::ChatMessageData& message);
  // Returns true if the message comes from the game itself and not from a player.
  bool IsSystem() const { return User.PublicId == 0; }
};

class ChatChannel {
 public:
  static constexpr std::size_t MaxMessages = 50;

  explicit ChatChannel(const TimeModel& time);
  virtual ~ChatChannel() = default;

  Framework::Event<const ChatMessage&> OnReceiveMessage;  // a message was added
  Framework::Event<> OnFetchHistory;                      // all messages were replaced
  Framework::Event<const PlayerCard&> OnUserDataUpdated;  // a player has a new name, picture or power
  // The league that the server names for this channel: a range of scores. Null until the server has sent the first
  // messages.
  const Tools::Property<const Shared::ChatLeagueDescription*>& CurrentLeague() const { return _currentLeague; }
  const std::deque<ChatMessage>& GetHistory() const { return _messages; }  // the oldest first

  // The message is added to the channel when the server sends it back.
  virtual void Send(std::string body) = 0;

  void ReceiveMessage(const ChatMessage& message);
  // The messages of the game itself are kept, and are put at the end.
  void FetchHistory(const Shared::ChatHistoryData& history);
  // Updates the name, picture and power of a player in all messages.
  void UpdateHistory(const PlayerCard& user);
  // `ts` is when the game closes.
  void ReceiveRestartServerMessage(std::int64_t ts);

 private:
  void CheckChangeLeague(const Shared::ChatLeagueDescription* league);
  const ChatMessage& CreateSystemMessage(std::string body);

  const Framework::INow& _now;
  std::deque<ChatMessage> _messages;
  std::vector<ChatMessage> _systemMessages;  // written by the game itself
  std::optional<std::size_t> _changeNotice;  // index of the last message about another league
  Tools::Property<const Shared::ChatLeagueDescription*> _currentLeague;
};

class GeneralChatChannel final : public ChatChannel {
 public:
  GeneralChatChannel(CommandManagerModel& commands, const TimeModel& time) : ChatChannel(time), _commands(commands) {}
  void Send(std::string body) override;

 private:
  CommandManagerModel& _commands;
};

enum class ChatsGroupType { Global, Clan };

// Channels whose messages are shown together.
struct ChatsGroup {
  std::vector<ChatChannel*> Channels;
  ChatChannel* ActiveChannel = nullptr;  // what the player writes goes to this channel

  std::vector<ChatMessage> GetMessages() const;  // the oldest first
};

class ChatsData {
 public:
  ChatsData(CommandManagerModel& commands, const TimeModel& time) : General(commands, time) {}

  GeneralChatChannel General;
  const std::map<ChatsGroupType, ChatsGroup> ChatGroups{{ChatsGroupType::Global, {{&General}, &General}}};
};

}  // namespace Zendrik::Game
