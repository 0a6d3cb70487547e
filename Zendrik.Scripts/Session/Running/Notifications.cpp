// Things that the client tells the server and the analytics by itself when a session begins or the connection comes
// back.

#include "Zendrik.Scripts/Session/Running/Notifications.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Messages/SessionMessages.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Commands/ConnectionInit.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"

namespace Zendrik::Game {

// Tells the server on which platform the player plays now.
struct NotifyPlatformController {
  NotifyPlatformController(Shared::IUser& user, CommandManagerModel& commands, const AppClientInfo& info) {
    const std::string platform = info.PlatformName();
    if (user.ReadOnly().Platform.Value() != platform) commands.Send<Shared::SetPlatformRequest>(platform);
  }
};

// Tells the server with which version of the game the player has begun.
struct NotifyFirstVersionController {
  NotifyFirstVersionController(Shared::IUser& user, CommandManagerModel& commands, const AppClientInfo& info) {
    if (user.ReadOnly().FirstVersion.Value().value_or("").empty()) {
      commands.Send<Shared::SetFirstVersionRequest>(info.Version);
    }
  }
};

// Reports the start of the session to the analytics, as soon as the server has sent what the report contains.
class NotifyInitController final : public IAsyncStartable {
 public:
  NotifyInitController(Shared::IUser& user, IInitAnalytics& analytics)
      : _state(user.ReadOnly()), _analytics(analytics) {}

  Awaiter<> StartAsync(CancellationToken token) override {
    while (!IsStamped()) co_await Engine::NextFrame(token);
    _analytics.SendInitAnalytics();
  }

 private:
  bool IsStamped() const {
    const auto* created = _state.Statistics.TryGetValue(Shared::UserStatisticDescription::Enum().CreatedTime);
    return !_state.FirstVersion.Value().value_or("").empty() && (!created || created->Value() != 0);
  }

  const Shared::ReadOnlyData& _state;
  IInitAnalytics& _analytics;
};

// Tells the server when the connection has come back after it was lost. If the player had to be let in anew, another
// client may have played meanwhile, so this is checked first.
class SoftReconnectionController final : public IStartable, public IDisposable {
 public:
  SoftReconnectionController(const Network::NetworkModel& network, CommandManagerModel& commands,
                             const Shared::Metadata& metadata, ExceptionsModel& exceptions)
      : _network(network), _commands(commands), _metadata(metadata), _exceptions(exceptions) {}

  void Start() override {
    _connected = _network.UserPeer.IsConnected().Changed.Listen(
        Framework::On<&SoftReconnectionController::OnChangeUserConnected>(this));
  }
  void Dispose() override { _connected = {}; }

 private:
  void OnChangeUserConnected(bool, bool isConnected) {
    if (isConnected) Framework::Forget(SendSoftConnection());
  }
  Awaiter<> SendSoftConnection() {
    if (const auto& grant = _network.AuthModel.AuthData().Value(); std::exchange(_grant, grant) != grant) {
      const auto init = co_await InitConnection(_commands, _metadata.Version, _exceptions);
      if (!init) co_return;
      if (!_commands.CanExpect(init->CommandIndex)) {
        co_return _exceptions.Process(NetworkExceptionParameters("Another client has played"));
      }
    }
    const Framework::Reply reply = co_await _commands.Send<Shared::SoftReconnectedRequest>();
    if (!Replies::HasRun(reply)) _exceptions.Process(Replies::ErrorOf(reply, reply.AsLeft().ToString()));
  }

  const Network::NetworkModel& _network;
  CommandManagerModel& _commands;
  const Shared::Metadata& _metadata;
  ExceptionsModel& _exceptions;
  std::optional<Network::AuthData> _grant = _network.AuthModel.AuthData().Value();
  Framework::Subscription _connected;
};

const Services<NotifyPlatformController, NotifyFirstVersionController, NotifyInitController, SoftReconnectionController>
    services;

}  // namespace Zendrik::Game
