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

struct NotifyPlatformController {
  NotifyPlatformController(Shared::IUser& user, CommandManagerModel& commands, const AppClientInfo& info) {
    const std::string platform = info.PlatformName();
    if (user.ReadOnly().Platform.Value() != platform) commands.Send<Shared::SetPlatformRequest>(platform);
  }
};

struct NotifyFirstVersionController {
  NotifyFirstVersionController(Shared::IUser& user, CommandManagerModel& commands, const AppClientInfo& info) {
    const bool isKnown = !user.ReadOnly().FirstVersion.Value().value_or("").empty();
    if (!isKnown) commands.Send<Shared::SetFirstVersionRequest>(info.Version);
  }
};

// Reports the start of the session to the analytics, as soon as the server has sent what the report contains.
class NotifyInitController final : public IAsyncStartable {
 public:
  NotifyInitController(Shared::IUser& user, IInitAnalytics& analytics)
      : _state(user.ReadOnly()), _analytics(analytics) {}

  Awaiter<> StartAsync(CancellationToken token) override {
    while (!IsStateComplete()) co_await Engine::NextFrame(token);
    _analytics.SendInitAnalytics();
  }

 private:
  // The server learns a new player's first version from this client, and only then sends it back.
  bool IsStateComplete() const {
    const bool hasFirstVersion = !_state.FirstVersion.Value().value_or("").empty();
    const auto* created = _state.Statistics.TryGetValue(Shared::UserStatisticDescription::Enum().CreatedTime);
    const bool isCreationMissing = created && created->Value() == 0;
    return hasFirstVersion && !isCreationMissing;
  }

  const Shared::ReadOnlyData& _state;
  IInitAnalytics& _analytics;
};

// Tells the server when the connection has come back after it was lost.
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

  // Called when the connection has come back while the game was running. This is a soft connection, because the game
  // isn't loaded again: the server only sends what the client may have missed, such as new friends.
  Awaiter<> SendSoftConnection() {
    // If this client had to ask for a new permission to enter the server, the player may have played on another device
    // meanwhile.
    if (HasNewPermission()) {
      const bool canGoOn = co_await CheckOtherClients();
      if (!canGoOn) co_return;  // the player has been told, or the game is loaded again
    }

    const Framework::Reply reply = co_await _commands.Send<Shared::SoftReconnectedRequest>();
    // If the server refuses the message, "Left" holds the reason.
    if (!Replies::HasRun(reply)) _exceptions.Process(Replies::ErrorOf(reply, reply.AsLeft().ToString()));
  }

  // New since the last call.
  bool HasNewPermission() {
    const std::optional<Network::AuthData>& permission = _network.AuthModel.AuthData().Value();
    const bool isNew = _permission != permission;
    _permission = permission;
    return isNew;
  }

  // If another client has played with this account, the state here is out of date, and the game can't go on.
  Awaiter<bool> CheckOtherClients() {
    const std::optional<ConnectionInit> init = co_await InitConnection(_commands, _metadata.Version, _exceptions);
    if (!init) co_return false;  // InitConnection has told the player, or loads the game again

    // CanExpect returns false if the server has run commands that this client hasn't sent.
    const bool hasAnotherPlayed = !_commands.CanExpect(init->CommandIndex);
    if (hasAnotherPlayed) _exceptions.Process(NetworkExceptionParameters("Another client has played"));
    co_return !hasAnotherPlayed;
  }

  const Network::NetworkModel& _network;
  CommandManagerModel& _commands;
  const Shared::Metadata& _metadata;
  ExceptionsModel& _exceptions;
  // The permission with which the player has entered the game server the last time.
  std::optional<Network::AuthData> _permission = _network.AuthModel.AuthData().Value();
  Framework::Subscription _connected;
};

const Services<NotifyPlatformController, NotifyFirstVersionController, NotifyInitController, SoftReconnectionController>
    services;

}  // namespace Zendrik::Game
