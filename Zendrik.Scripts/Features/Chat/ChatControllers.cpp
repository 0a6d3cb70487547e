#include <limits>

#include "Engine/Content/Assets.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Scopes/Scope.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Zendrik.Scripts/Features/Chat/ChatsData.h"
#include "Zendrik.Scripts/Features/Chat/RestartMessagesDescription.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"
#include "Zendrik.Scripts/Session/Scopes/Installer.h"
#include "Zendrik.Scripts/Session/Time/TimeModel.h"

namespace Zendrik::Game {
namespace {

class ChatController final : public IStartable {
 public:
  explicit ChatController(Engine::Scope& lobby) : _lobby(lobby) {}
  void Start() override { _lobby.CreateChild("Chat", Install<ChatInstaller>); }

 private:
  Engine::Scope& _lobby;
};

// Fills the general channel with what the server sends.
class ChatEventsHandleController final : public IScopeStarter<ChatInstaller>, Bindings {
 public:
  ChatEventsHandleController(Shared::ClientEvents& events, ChatsData& chats)
      : _events(events), _channel(chats.General) {}

  // The server sends all messages at once (FetchChatHistory) when the player has connected or has changed the language.
  Awaiter<> ScopeStartAsync(CancellationToken) override {
    Listen(_events.NewChatMessageNotification.Handler,
           [this](const Shared::ChatMessageData& message) { _channel.ReceiveMessage(ChatMessage::Of(message)); });
    Keep(_events.FetchChatHistory.Handler.Listen(On<&ChatChannel::FetchHistory>(&_channel)));
    // A player has a new name or picture, which all of their messages show from now on.
    Listen(_events.UpdateChatHistory.Handler,
           [this](const Shared::UserInfoData& user) { _channel.UpdateHistory(PlayerCard::Of(user)); });
    co_return;
  }

 private:
  Shared::ClientEvents& _events;
  ChatChannel& _channel;
};

// Reminds the players in the chat, several times, that the server will restart.
class RestartChatMessagesController final : public IScopeStarter<ChatInstaller> {
 public:
  RestartChatMessagesController(Shared::ClientEvents& events, GameConfig& config, ChatsData& chats,
                                const TimeModel& time)
      : _events(events), _works(config.TechnicalWorks()), _channel(chats.General), _now(time.UserNow()) {}

  // Reminds the players in the chat that the game will close, which is a few minutes before the server's maintenance.
  // The configuration (`_works`) may already announce one. The server may change the time or call it off.
  Awaiter<> ScopeStartAsync(CancellationToken) override {
    _changes = _events.RestartTsChanged.Handler.Listen(On<&RestartChatMessagesController::OnRestartTs>(this));
    if (_works.Enable) {
      _announcedTs = _works.StartTs;
      _notices.Start(PostNotices(_works.StartTs - StopBeforeWorks));
    }
    co_return;
  }

 private:
  static constexpr std::int64_t StopBeforeWorks = 300'000;  // the game closes 5 minutes before the maintenance

  // Called when the server announces maintenance at the time `ts`.
  void OnRestartTs(std::int64_t ts) {
    // After each reconnect, the server repeats its last announcement. The chat already has a message about that.
    if (ts == _announcedTs) return;
    _announcedTs = ts;

    _notices.Stop();
    const bool isCalledOff = ts <= 0;
    if (isCalledOff) return;

    // Tell the players when the game closes, which is 5 minutes before the maintenance: once now, and several times
    // until then.
    const std::int64_t stopTs = ts - StopBeforeWorks;
    _notices.Start(PostNotices(stopTs));
    _channel.ReceiveRestartServerMessage(stopTs);
  }

  // Adds a message to the chat at each of the configured times before the game closes (`restartTs`), for example 10
  // minutes before.
  Awaiter<> PostNotices(std::int64_t restartTs) {
    const auto load = Engine::Assets::Current().Load<RestartMessagesDescription>("RestartMessagesDescription");
    const std::vector<std::int64_t> timings = (co_await load)->Timings;
    load.Release();

    for (const std::int64_t timeBefore : timings) {
      const auto noticeTime = static_cast<double>(restartTs - timeBefore);
      const auto isDue = [this, noticeTime] { return _now.Get() >= noticeTime; };

      // At 0, the game closes.
      const bool isTooLate = isDue();
      if (timeBefore == 0 || isTooLate) continue;
      co_await Engine::Until(isDue);
      _channel.ReceiveRestartServerMessage(restartTs);
    }
  }

  Shared::ClientEvents& _events;
  const TechnicalWorksConfig& _works;
  ChatChannel& _channel;
  const Framework::INow& _now;
  Subscription _changes;
  std::int64_t _announcedTs = 0;  // when the maintenance begins, as far as is known; 0 if none is planned
  Framework::Tasks _notices;
};

// Makes the smallest and the largest score of the channel's league available to all texts, as {[chat_league_min]} and
// {[chat_league_max]}.
class GlobalChatRoomLeagueParameterController final : public IScopeStarter<ChatInstaller>,
                                                      public IDisposable,
                                                      Engine::IParameterSource,
                                                      Bindings {
 public:
  explicit GlobalChatRoomLeagueParameterController(ChatsData& chats) : _channel(chats.General) {}

  // Each league, which is a range of scores, can have a channel of its own. From now on, texts such as the chat's title
  // can contain the league's smallest and largest score: {[chat_league_min]} and {[chat_league_max]}. While the channel
  // has no league, these are the scores of the last one.
  Awaiter<> ScopeStartAsync(CancellationToken) override {
    Follow(_channel.CurrentLeague(), [this](const Shared::ChatLeagueDescription* league) {
      if (league) _league = league;
    });
    Engine::Localization::AddGlobalSource(*this);  // texts get the scores from ParameterValue
    co_return;
  }
  void Dispose() override { Engine::Localization::RemoveGlobalSource(*this); }

 private:
  // Returns what texts show in place of {[chat_league_min]} and {[chat_league_max]}.
  std::optional<std::string> ParameterValue(std::string_view name) const override {
    if (!_league) return std::nullopt;

    // The chat's title is "Chat: channel {[chat_league_min]}". The lowest league begins at the score 0, but players
    // expect the channels to begin with 1. So 1 is added to both scores.
    if (name == "chat_league_min") return std::to_string(_league->MinScore + 1);
    if (name == "chat_league_max") {
      const bool isHighestLeague = _league->MaxScore == std::numeric_limits<std::int64_t>::max();
      return isHighestLeague ? "∞" : std::to_string(_league->MaxScore + 1);
    }
    return std::nullopt;
  }

  ChatChannel& _channel;
  const Shared::ChatLeagueDescription* _league = nullptr;
};

const Services<ChatController, ChatEventsHandleController, RestartChatMessagesController,
               GlobalChatRoomLeagueParameterController>
    services;

}  // namespace
}  // namespace Zendrik::Game
