// Services that report something to the analytics without being called by a feature: the connection, sign-ins, the game
// states, and how far the player has come on the trophy road.

#include <fmt/format.h>

#include "Engine/Frames/Time.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Network/SignIn/NetworkAuthModel.h"
#include "Orvane.Local.Network/SignIn/SocialService.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Quests/QuestDescription.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {

// Reports once a minute to which server the player is connected.
class SendNetworkAnalyticsSystem final : public IScopeTickable<SessionInstaller> {
 public:
  SendNetworkAnalyticsSystem(const Network::NetworkModel& network, AnalyticsModel& analytics)
      : _peer(network.UserPeer), _analytics(analytics) {}

  void ScopeTick() override {
    constexpr float secondsBetweenReports = 60;
    _expiredTime += Engine::Time::Delta();
    if (_expiredTime < secondsBetweenReports) return;
    _expiredTime = 0;

    // Only the server's address is reported. The client measures no times, so they stay 0.
    const bool isConnected = _peer.IsConnected().Value() && _peer.ConnectionData;
    if (isConnected) _analytics.SendPingInfo({.RoomType = "user", .Host = _peer.ConnectionData->Host});
  }

 private:
  const Network::NetworkPeerModel& _peer;
  AnalyticsModel& _analytics;
  float _expiredTime = 0;  // seconds since the last report
};

// Reports how the player has signed in, such as "guest", each time they get a permission to enter the game server.
class NetworkAuthorizationAnalyticsController final : public IScopeStarter<SessionInstaller>, public IDisposable {
 public:
  NetworkAuthorizationAnalyticsController(const Network::NetworkModel& network, AnalyticsModel& analytics)
      : _auth(network.AuthModel), _analytics(analytics) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    _grants =
        _auth.AuthData().Changed.Listen(Framework::On<&NetworkAuthorizationAnalyticsController::OnAuthChanged>(this));
    OnAuthChanged({}, _auth.AuthData().Value());  // reports the sign-in that has led to this session
    return Framework::ToAsync();
  }
  void Dispose() override { _grants = {}; }

 private:
  using Grant = std::optional<Network::AuthData>;

  // Called when the client gets a permission to enter the game server (`grant`).
  void OnAuthChanged(const Grant&, const Grant& grant) {
    const Network::Token& token = _auth.Token().Value();
    if (grant && token) _analytics.SendAuthCompleted(token->Type);
  }

  const Network::NetworkAuthModel& _auth;
  AnalyticsModel& _analytics;
  Framework::Subscription _grants;
};

// Tells the attribution service when the player is logged in at Facebook.
class UserLoginAnalyticsObserver final : public IScopeStarter<LobbyInstaller>, public IDisposable {
 public:
  UserLoginAnalyticsObserver(AnalyticsModel& analytics, Network::ISocialServiceModel& social)
      : _analytics(analytics), _social(social) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    _signIns = _social.GetAuthorization(Network::SocialType::Facebook)
                   .Changed.Listen(Framework::On<&UserLoginAnalyticsObserver::OnAuthChanged>(this));
    return Framework::ToAsync();
  }
  void Dispose() override { _signIns = {}; }

 private:
  using Authorization = std::optional<Network::SocialAuthorization>;

  void OnAuthChanged(const Authorization&, const Authorization& auth) {
    if (auth) _analytics.SendAttributionEvent("fb_login", {{"facebook_id", auth->SocialUserId}});
  }

  AnalyticsModel& _analytics;
  Network::ISocialServiceModel& _social;
  Framework::Subscription _signIns;
};

// Reports each change of the player's power, and the quest of the trophy road that was completed last.
class TrophyRoadAnalyticsController final : public IScopeStarter<SessionInstaller>, public IDisposable {
 public:
  TrophyRoadAnalyticsController(Shared::IUser& user, AnalyticsModel& analytics) : _user(user), _analytics(analytics) {}

  // The quests of a trophy road are goals for the player's power. OnStatDirty reports each change of the power,
  // together with the last quest that OnQuestCompleted has noted.
  Awaiter<> ScopeStartAsync(CancellationToken) override {
    using Self = TrophyRoadAnalyticsController;
    for (const Shared::TrophyRoadDescription& road : _user.Metadata().TrophyRoads) {
      for (const std::string& id : road.Quests) {
        Shared::QuestData& quest = _user.GetQuest(id);
        if (quest.Is(Shared::QuestStateDescription::Enum().Complete)) continue;
        _changes.push_back(quest.OnComplete.Listen(Framework::On<&Self::OnQuestCompleted>(this)));
      }
    }
    _changes.push_back(_user.GetStat("power").OnDirty.Listen(Framework::On<&Self::OnStatDirty>(this)));
    return Framework::ToAsync();
  }
  void Dispose() override { _changes.clear(); }

 private:
  void OnQuestCompleted(Shared::QuestData& quest, const Shared::SharedAwardResult&) {
    _lastCompletedQuest = quest.Description.Id();
  }
  // Called when the player's power has changed.
  void OnStatDirty(Shared::StatData&) { _analytics.SendTrophyRoadAnalytics(std::exchange(_lastCompletedQuest, {})); }

  Shared::IUser& _user;
  AnalyticsModel& _analytics;
  std::string _lastCompletedQuest;  // its id; empty if no quest has been completed since the last report
  std::vector<Framework::Subscription> _changes;
};

// Reports each change of the game state as a new screen.
class GameStateSwitchAnalyticsController final : public IScopeStarter<LobbyInstaller>, public IDisposable {
 public:
  GameStateSwitchAnalyticsController(const GameStateMachineModel& states, AnalyticsModel& analytics)
      : _states(states), _analytics(analytics) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    _switches =
        _states.OnGameStateChange.Listen(Framework::On<&GameStateSwitchAnalyticsController::OnGameStateChanged>(this));
    return Framework::ToAsync();
  }
  void Dispose() override { _switches = {}; }

 private:
  void OnGameStateChanged(IState*, IState& next) {
    if (!next.Is<EmptyState>()) _analytics.SendScreenSwitch(next.Name());
  }

  const GameStateMachineModel& _states;
  AnalyticsModel& _analytics;
  Framework::Subscription _switches;
};

// Logs each change of the game state, so that a crash report shows where the player was. It listens from its
// constructor on, because the first state is entered while the session is still loading.
class CrashReporterLogStateController final : public IDisposable {
 public:
  explicit CrashReporterLogStateController(const GameStateMachineModel& states)
      : _switches(states.OnGameStateChange.Listen(
            Framework::On<&CrashReporterLogStateController::OnGameStateChanged>(this))) {}

  void Dispose() override { _switches = {}; }

 private:
  void OnGameStateChanged(IState* previous, IState& next) {
    Engine::Logger::Log(fmt::format("Switch state from {} to {}", previous ? previous->Name() : "", next.Name()));
  }

  Framework::Subscription _switches;
};

const Services<SendNetworkAnalyticsSystem, NetworkAuthorizationAnalyticsController, UserLoginAnalyticsObserver,
               TrophyRoadAnalyticsController, GameStateSwitchAnalyticsController, CrashReporterLogStateController>
    services;

}  // namespace Zendrik::Game
