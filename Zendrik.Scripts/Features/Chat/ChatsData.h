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

// The channels of the chat, as the server's events fill them. Window and preview read them and follow their events.
namespace Zendrik::Game {

class CommandManagerModel;
class TimeModel;

struct ChatMessage {
  PlayerCard User;
  std::string Body;
  std::int64_t Ts = 0;

  static ChatMessage Of(const Shared::ChatMessageData& message);
  bool IsSystem() const { return User.PublicId == 0; }
};

class ChatChannel {
 public:
  static constexpr std::size_t MaxMessages = 50;

  explicit ChatChannel(const TimeModel& time);
  virtual ~ChatChannel() = default;

  Framework::Event<const ChatMessage&> OnReceiveMessage;
  Framework::Event<> OnFetchHistory;
  Framework::Event<const PlayerCard&> OnUserDataUpdated;
  // Null before the first history.
  const Tools::Property<const Shared::ChatLeagueDescription*>& CurrentLeague() const { return _currentLeague; }
  // The oldest first.
  const std::deque<ChatMessage>& GetHistory() const { return _messages; }

  // It joins the history when the server sends it back.
  virtual void Send(std::string body) = 0;

  void ReceiveMessage(const ChatMessage& message);
  // In place of what it has; its own notices follow.
  void FetchHistory(const Shared::ChatHistoryData& history);
  void UpdateHistory(const PlayerCard& user);
  // Tells how many minutes are left until that time.
  void ReceiveRestartServerMessage(std::int64_t ts);

 private:
  void CheckChangeLeague(const Shared::ChatLeagueDescription* league);
  const ChatMessage& CreateSystemMessage(std::string body);

  const Framework::INow& _now;
  std::deque<ChatMessage> _messages;
  std::vector<ChatMessage> _systemMessages;
  std::optional<std::size_t> _changeNotice;  // among those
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

// What the window shows together.
struct ChatsGroup {
  std::vector<ChatChannel*> Channels;
  ChatChannel* ActiveChannel = nullptr;  // the one that is written to

  // Of all its channels, by their times.
  std::vector<ChatMessage> GetMessages() const;
};

// A service of the lobby. There is no more than the general channel, in the global group.
class ChatsData {
 public:
  ChatsData(CommandManagerModel& commands, const TimeModel& time) : General(commands, time) {}

  GeneralChatChannel General;
  const std::map<ChatsGroupType, ChatsGroup> ChatGroups{{ChatsGroupType::Global, {{&General}, &General}}};
};

}  // namespace Zendrik::Game
