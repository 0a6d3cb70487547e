#include "Orvane.Local.Network/StateMachines/SessionStateMachines.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include "Orvane.Local.Network/Waits/SessionWaits.h"
#include "Orvane.Tools/Awaiting/FrameworkAwaitModel.h"

namespace Network {
namespace {

using Tools::AwaitComponent;
using Work = Framework::Awaiter<>;

constexpr std::int64_t RetryTime = 1000;
constexpr std::int64_t AlreadyConnectedRetryTime = 2700;

// Empty for what is no address of a service.
std::string HostOf(const std::string& url) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
  char* host = nullptr;
  if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK ||
      curl_url_get(parts.get(), CURLUPART_HOST, &host, 0) != CURLUE_OK) {
    return {};
  }
  const std::unique_ptr<char, decltype(&curl_free)> owner(host, curl_free);
  // An IPv6 address stands between brackets.
  const std::string_view text = host;
  return std::string(text.starts_with('[') ? text.substr(1, text.size() - 2) : text);
}

class StartHostBehavior final : public Tools::StateMachine::BaseBehavior<NetworkContext, NetworkModel> {
 public:
  Work RunAsync(NetworkContext& context, NetworkModel& model, AwaitComponent& waiter) override {
    context.Logger.Debug("server url = " + context.Settings.QvUrl);
    const Framework::IpAddress address = co_await context.Dns.GetAddress(HostOf(context.Settings.QvUrl), waiter);
    // Goes on until the state is left, for what has started may end before the machine has seen it.
    while (true) {
      if (!model.Host.IsActive) {
        model.Host.IsActive = co_await waiter.Create(model.Host.Start(address.Family));
        if (model.Host.IsActive) {
          context.Errors.Remove(NetworkSource::Host);
        } else {
          context.Errors.Add(NetworkError::Host::NotStarted());
        }
      }
      co_await WaitTime(waiter, context.Timers, RetryTime);
    }
  }
};

using NetworkPeerBehavior = Tools::StateMachine::BaseBehavior<NetworkContext, NetworkPeerModel, const NetworkModel>;

// Services that have just forgotten the player take what they give next; those that take nothing are left in peace.
Work WaitAfterRefusal(NetworkContext& context, NetworkPeerModel& model, AwaitComponent& waiter) {
  if (model.Refusals++ > 0) co_await WaitTime(waiter, context.Timers, RetryTime);
}

// Gets the grant for the game server, and with it the place to connect to.
class ReceiveUserConnectionDataBehavior final : public NetworkPeerBehavior {
 public:
  Work RunAsync(NetworkContext& context, NetworkPeerModel& model, const NetworkModel& network,
                AwaitComponent& waiter) override {
    NetworkAuthModel& auth = network.AuthModel;
    while (true) {
      if (!auth.Token().Value()) {
        const ValidToken token = co_await Tools::CreateFromAwaiter(waiter, auth.RequestNewToken());
        co_await waiter.Create(auth.SaveToken(token));
        auth.SetToken(token);
      }
      GameRequestResult result = co_await waiter.Create(auth.Game());
      if (result.Kind == GameRequestResult::Success) {
        context.Errors.Remove(model.Source());
        AuthData& grant = result.Grant;
        auth.SetAuthReceived(grant);
        const Framework::IpAddress address = co_await context.Dns.GetAddress(grant.Host, waiter);
        model.ConnectionData = {grant.Uid, std::move(grant.Token), address, std::move(grant.Host), grant.Port, 0};
        co_return;
      }
      if (result.Kind == GameRequestResult::DatabaseNotFound) {
        co_await WaitAfterRefusal(context, model, waiter);
        context.Logger.Warning("Game request received database_not_found. Token was removed and received new");
        auth.ClearToken();
        co_await waiter.Create(auth.DeleteToken());
      } else {
        context.Errors.Add(result.Kind == GameRequestResult::InvalidData
                               ? NetworkError::Peer::GameInvalidData(model.Source())
                               : NetworkError::Peer::GameError(model.Source(), std::move(result.Error)));
        co_await WaitTime(waiter, context.Timers, RetryTime);
      }
    }
  }
};

class ConnectPeerBehavior final : public NetworkPeerBehavior {
 public:
  Work RunAsync(NetworkContext& context, NetworkPeerModel& model, const NetworkModel&,
                AwaitComponent& waiter) override {
    while (true) {
      if (!model.HasConnection) {
        const PeerConnectResult result = co_await waiter.Create(model.Connect());
        model.HasConnection = result.IsRight();
        if (model.HasConnection) {
          context.Errors.Remove(model.Source());
        } else {
          context.Errors.Add(NetworkError::Peer::ConnectFailed(model.Source(), result.AsLeft()));
        }
      }
      co_await WaitTime(waiter, context.Timers, RetryTime);
    }
  }
};

class AuthorizePeerBehavior final : public NetworkPeerBehavior {
 public:
  Work RunAsync(NetworkContext& context, NetworkPeerModel& model, const NetworkModel&,
                AwaitComponent& waiter) override {
    while (true) {
      const PeerAuthorizeResult result = co_await waiter.Create(model.Authorize());
      // A slow server gets more time with each answer that came too late.
      if (result.Kind == PeerAuthorizeResult::TimedOut) continue;
      if (result.Kind == PeerAuthorizeResult::DestinationError) co_await WaitAfterRefusal(context, model, waiter);
      if (result.Kind != PeerAuthorizeResult::AlreadyConnected) {
        Finish(result, context, model);
        co_return;
      }
      // The server still holds the connection that was lost.
      context.Errors.Add(NetworkError::Peer::AlreadyConnected(model.Source()));
      co_await WaitTime(waiter, context.Timers, AlreadyConnectedRetryTime);
    }
  }

 private:
  static void Finish(const PeerAuthorizeResult& result, NetworkContext& context, NetworkPeerModel& model) {
    switch (result.Kind) {
      case PeerAuthorizeResult::Success:
        context.Errors.Remove(model.Source());
        model.Refusals = 0;
        model.SetAuthorized();
        break;
      case PeerAuthorizeResult::Disconnected:
        context.Errors.Add(NetworkError::Peer::DisconnectOnAuthorize(model.Source()));
        break;
      case PeerAuthorizeResult::InvalidToken:
        OnRoomFailed(context.Errors, NetworkError::Peer::InvalidToken(model.Source()));
        break;
      case PeerAuthorizeResult::AuthorizationError:
        OnRoomFailed(context.Errors, NetworkError::Peer::AuthorizationError(model.Source()));
        break;
      case PeerAuthorizeResult::DestinationError:
        // Without its connection data, the peer gets a new grant.
        model.Dispose();
        model.Start();
        break;
      default:
        if (IsCritical(model.Source())) context.Errors.CriticalErrorReceived.Call(result.Error);
    }
  }
  static void OnRoomFailed(NetworkErrorsModel& errors, const NetworkError& error) {
    errors.Add(error);
    errors.CriticalErrorReceived.Call(fmt::format("received network error = {0} to restart game", error.ToString()));
  }
};

bool HasHost(const NetworkModel& model) {
  return model.IsHostRunning() && model.UserPeer.IsActive();
}

}  // namespace

NetworkStateMachineDescription CreateNetworkDescription() {
  NetworkStateMachineDescription machine;
  machine.AddAnyStateCondition(HostState::Disabled, [](const NetworkModel& model) { return !model.IsEnabled(); });
  machine.AddState(HostState::Disabled).AddCondition(HostState::StartHost, [](const NetworkModel& model) {
    return model.IsEnabled();
  });
  machine.AddState(HostState::StartHost)
      .SetBehaviour<StartHostBehavior>()
      .AddCondition(HostState::Running, [](const NetworkModel& model) { return model.IsHostRunning(); });
  machine.AddState(HostState::Running).AddCondition(HostState::StartHost, [](const NetworkModel& model) {
    return !model.IsHostRunning();
  });
  return machine;
}

NetworkPeerStateMachineDescription CreateUserDescription() {
  using enum NetworkPeerState;
  // Any state is left without a host, so the other conditions need not ask for one.
  const auto hasData = [](const NetworkModel& model) { return model.UserPeer.ConnectionData.has_value(); };
  const auto hasNoData = [](const NetworkModel& model) { return !model.UserPeer.ConnectionData; };
  const auto hasConnection = [](const NetworkModel& model) { return model.UserPeer.HasConnection; };
  const auto hasNoConnection = [](const NetworkModel& model) { return !model.UserPeer.HasConnection; };

  NetworkPeerStateMachineDescription machine;
  machine.AddAnyStateCondition(Disabled, [](const NetworkModel& model) { return !HasHost(model); });
  machine.AddState(Disabled).AddCondition(ReceiveConnectionData, hasNoData).AddCondition(Connecting, hasData);
  machine.AddState(ReceiveConnectionData)
      .SetBehaviour<ReceiveUserConnectionDataBehavior>()
      .AddCondition(Connecting, hasData);
  machine.AddState(Connecting).SetBehaviour<ConnectPeerBehavior>().AddCondition(Authorizing, hasConnection);
  machine.AddState(Authorizing)
      .SetBehaviour<AuthorizePeerBehavior>()
      .AddCondition(ReceiveConnectionData, hasNoData)
      .AddCondition(Connecting, hasNoConnection)
      .AddCondition(Authorized, [](const NetworkModel& model) { return model.UserPeer.IsAuthorized().Value(); });
  machine.AddState(Authorized).AddCondition(ReceiveConnectionData, hasNoData).AddCondition(Connecting, hasNoConnection);
  return machine;
}

}  // namespace Network
