// The scope "Chat", which lasts as long as the lobby and feeds the general channel.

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

class ChatEventsHandleController final : public IScopeStarter<ChatInstaller>, Bindings {
 public:
  ChatEventsHandleController(Shared::ClientEvents& events, ChatsData& chats)
      : _events(events), _channel(chats.General) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    Listen(_events.NewChatMessageNotification.Handler,
           [this](const Shared::ChatMessageData& message) { _channel.ReceiveMessage(ChatMessage::Of(message)); });
    Keep(_events.FetchChatHistory.Handler.Listen(On<&ChatChannel::FetchHistory>(&_channel)));
    Listen(_events.UpdateChatHistory.Handler,
           [this](const Shared::UserInfoData& user) { _channel.UpdateHistory(PlayerCard::Of(user)); });
    co_return;
  }

 private:
  Shared::ClientEvents& _events;
  ChatChannel& _channel;
};

// Warns of a restart of the server: when it is announced, and at each of the authored times before it.
class RestartChatMessagesController final : public IScopeStarter<ChatInstaller> {
 public:
  RestartChatMessagesController(Shared::ClientEvents& events, GameConfig& config, ChatsData& chats,
                                const TimeModel& time)
      : _events(events), _works(config.TechnicalWorks()), _channel(chats.General), _now(time.UserNow()) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    if (_works.Enable) {
      _notices.Start(PostNotices(_works.StartTs - StopBeforeWorks));
    } else {
      _changes = _events.RestartTsChanged.Handler.Listen(On<&RestartChatMessagesController::OnRestartTs>(this));
    }
    co_return;
  }

 private:
  static constexpr std::int64_t StopBeforeWorks = 300'000;

  // 0 calls the restart off.
  void OnRestartTs(std::int64_t ts) {
    _notices.Stop();
    if (ts <= 0) return;
    _notices.Start(PostNotices(ts - StopBeforeWorks));
    _channel.ReceiveRestartServerMessage(ts - StopBeforeWorks);
  }

  Awaiter<> PostNotices(std::int64_t restartTs) {
    const auto load = Engine::Assets::Current().Load<RestartMessagesDescription>("RestartMessagesDescription");
    const std::vector<std::int64_t> timings = (co_await load)->Timings;
    load.Release();
    for (const std::int64_t timing : timings) {
      const auto isDue = [this, due = static_cast<double>(restartTs - timing)] { return _now.Get() >= due; };
      if (timing == 0 || isDue()) continue;
      co_await Engine::Until(isDue);
      _channel.ReceiveRestartServerMessage(restartTs);
    }
  }

  Shared::ClientEvents& _events;
  const TechnicalWorksConfig& _works;
  ChatChannel& _channel;
  const Framework::INow& _now;
  Subscription _changes;
  Framework::Tasks _notices;
};

// Lets texts name the bounds of the room's league.
class GlobalChatRoomLeagueParameterController final : public IScopeStarter<ChatInstaller>,
                                                      public IDisposable,
                                                      Engine::IParameterSource,
                                                      Bindings {
 public:
  explicit GlobalChatRoomLeagueParameterController(ChatsData& chats) : _channel(chats.General) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    Follow(_channel.CurrentLeague(), [this](const Shared::ChatLeagueDescription* league) {
      if (league) _league = league;
    });
    Engine::Localization::AddGlobalSource(*this);
    co_return;
  }
  void Dispose() override { Engine::Localization::RemoveGlobalSource(*this); }

 private:
  std::optional<std::string> ParameterValue(std::string_view name) const override {
    if (!_league) return std::nullopt;
    if (name == "chat_league_min") return std::to_string(_league->MinScore + 1);
    if (name != "chat_league_max") return std::nullopt;
    return _league->MaxScore == std::numeric_limits<std::int64_t>::max() ? "∞" : std::to_string(_league->MaxScore + 1);
  }

  ChatChannel& _channel;
  const Shared::ChatLeagueDescription* _league = nullptr;
};

const Services<ChatController, ChatEventsHandleController, RestartChatMessagesController,
               GlobalChatRoomLeagueParameterController>
    services;

}  // namespace
}  // namespace Zendrik::Game
