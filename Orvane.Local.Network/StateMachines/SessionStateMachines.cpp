#include "Orvane.Local.Network/StateMachines/SessionStateMachines.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include "Orvane.Local.Network/Waits/SessionWaits.h"
#include "Orvane.Tools/Awaiting/FrameworkAwaitModel.h"

namespace Network {
namespace {

using Tools::AwaitComponent;
using Work = Framework::Awaiter<>;

// In milliseconds.
constexpr std::int64_t RetryTime = 1000;
constexpr std::int64_t AlreadyConnectedRetryTime = 2700;

// "https://example.com:8080/game" gives "example.com". The result is empty if this isn't a web address.
std::string HostOf(const std::string& url) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
  char* host = nullptr;
  if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK ||
      curl_url_get(parts.get(), CURLUPART_HOST, &host, 0) != CURLUE_OK) {
    return {};
  }
  const std::unique_ptr<char, decltype(&curl_free)> owner(host, curl_free);  // frees the text

  std::string_view name = host;
  const bool hasBrackets = name.starts_with('[');  // an IPv6 address, such as "[::1]"
  if (hasBrackets) name = name.substr(1, name.size() - 2);
  return std::string(name);
}

class StartHostBehavior final : public Tools::StateMachine::BaseBehavior<NetworkContext, NetworkModel> {
 public:
  // The account service's address tells whether the host has to use IPv4 or IPv6.
  Work RunAsync(NetworkContext& context, NetworkModel& model, AwaitComponent& waiter) override {
    context.Logger.Debug("server url = " + context.Settings.QvUrl);
    const Framework::IpAddress address = co_await context.Dns.GetAddress(HostOf(context.Settings.QvUrl), waiter);

    // The state machine ends this loop when it goes to its next state. Until then, look once a second whether the host
    // still runs, and start it again if it has failed.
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

// The first refusal costs no wait: usually the service has just forgotten the player, and accepts a new token or grant.
// After each further refusal, wait for a second, so that the service isn't flooded.
Work WaitAfterRefusal(NetworkContext& context, NetworkPeerModel& model, AwaitComponent& waiter) {
  const bool isFirst = model.Refusals == 0;
  ++model.Refusals;
  if (!isFirst) co_await WaitTime(waiter, context.Timers, RetryTime);
}

// The grant says where the game server is, and lets the player connect there.
Work TakeGrant(AuthData grant, NetworkContext& context, NetworkPeerModel& model, NetworkAuthModel& auth,
               AwaitComponent& waiter) {
  auth.SetAuthReceived(grant);
  const Framework::IpAddress address = co_await context.Dns.GetAddress(grant.Host, waiter);
  model.ConnectionData = {.Destination = grant.Uid,
                          .Token = std::move(grant.Token),
                          .Address = address,
                          .Host = std::move(grant.Host),
                          .Port = grant.Port};
}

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

      // With the token, ask the account service for the grant.
      GameRequestResult result = co_await waiter.Create(auth.Game());
      if (result.Kind == GameRequestResult::Success) {
        context.Errors.Remove(model.Source());
        // This sets ConnectionData. The state machine then goes to its next state, which connects to the game server.
        co_await TakeGrant(std::move(result.Grant), context, model, auth, waiter);
        co_return;
      }

      if (result.Kind == GameRequestResult::DatabaseNotFound) {
        // The account service doesn't know this token any more. Forget it, so that the player signs in again.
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
  Work RunAsync(NetworkContext& context, NetworkPeerModel& model, const NetworkModel& network,
                AwaitComponent& waiter) override {
    // The state machine ends this loop when it goes to its next state. Until then, look once a second whether the peer
    // is still connected, and connect it again if the connection was lost.
    while (true) {
      if (!model.HasConnection) {
        const PeerConnectResult result = co_await waiter.Create(model.Connect());
        model.HasConnection = result.IsRight();
        if (model.HasConnection) {
          context.Errors.Remove(model.Source());
          model.ConnectionData->AttemptsLeft = 3;  // after a short break, this address will probably work again
          model.ConnectionData->Unanswered = 0;
        } else {
          context.Errors.Add(NetworkError::Peer::ConnectFailed(model.Source(), result.AsLeft()));
          const bool hasOwnHostFailed = result.AsLeft() == std::to_string(Framework::HostStoppedReason);
          co_await LookElsewhere(hasOwnHostFailed, context, model, network.AuthModel, waiter);
        }
      }
      co_await WaitTime(waiter, context.Timers, RetryTime);
    }
  }

 private:
  // The client can't connect to this address. Another address of the server may work: for example, IPv6 may lead
  // nowhere, but not IPv4. Or the game has moved to another server, which only the account service knows.
  static Work LookElsewhere(bool hasOwnHostFailed, NetworkContext& context, NetworkPeerModel& model,
                            NetworkAuthModel& auth, AwaitComponent& waiter) {
    if (!model.ConnectionData) co_return;  // the session has ended meanwhile
    PeerConnectionData& data = *model.ConnectionData;
    --data.AttemptsLeft;
    if (data.AttemptsLeft <= 0) data.Address = context.Dns.NextAfter(data.Address, data.Host);

    // If the system refuses to send to an address, the client's own host fails at once, perhaps many times a second.
    // This isn't counted, or the account service would be asked too often.
    if (hasOwnHostFailed) co_return;
    ++data.Unanswered;
    if (data.Unanswered % 10 != 0) co_return;

    data.MayBeReplaced = true;  // even if the answer gets lost
    GameRequestResult result = co_await waiter.Create(auth.Game());
    if (result.Kind == GameRequestResult::Success) {
      co_await TakeGrant(std::move(result.Grant), context, model, auth, waiter);
    }
  }
};

class AuthorizePeerBehavior final : public NetworkPeerBehavior {
 public:
  // Shows the game server the grant, by which the account service lets the player in. Afterwards, the state machine
  // looks in the models for its next state.
  Work RunAsync(NetworkContext& context, NetworkPeerModel& model, const NetworkModel&,
                AwaitComponent& waiter) override {
    using Answer = PeerAuthorizeResult;
    const NetworkSource source = model.Source();
    bool hasTimedOut = false;
    while (true) {
      const Answer answer = co_await waiter.Create(model.Authorize());
      switch (answer.Kind) {
        case Answer::Success:
          context.Errors.Remove(source);
          model.Refusals = 0;  // WaitAfterRefusal counts them, to ask less often after several in a row
          model.SetAuthorized();
          co_return;

        case Answer::TimedOut:
          hasTimedOut = true;
          break;  // ask the server again at once

        case Answer::AlreadyConnected:
          if (hasTimedOut) {
            // An answer that came too late has let the player in, and the server doesn't do so twice on one connection.
            // So connect anew. First wait for that answer, longer each time: once it has come, NetworkPeer gives the
            // next one more time.
            co_await WaitTime(waiter, context.Timers, RetryTime * model.Refusals);
            co_return co_await AskForNewGrant(context, model, waiter);
          }
          // The server hasn't noticed yet that the connection before this one was lost.
          context.Errors.Add(NetworkError::Peer::AlreadyConnected(source));
          co_await WaitTime(waiter, context.Timers, AlreadyConnectedRetryTime);
          break;

        case Answer::InvalidToken:
          // The account service may have replaced this grant by another one that never arrived.
          if (model.ConnectionData->MayBeReplaced) co_return co_await AskForNewGrant(context, model, waiter);
          co_return OnRoomFailed(context.Errors, NetworkError::Peer::InvalidToken(source));

        case Answer::DestinationError:
          co_return co_await AskForNewGrant(context, model, waiter);

        case Answer::AuthorizationError:
          co_return OnRoomFailed(context.Errors, NetworkError::Peer::AuthorizationError(source));

        case Answer::Disconnected:
          context.Errors.Add(NetworkError::Peer::DisconnectOnAuthorize(source));
          co_return;

        case Answer::OtherError:
          // The player's own connection, which is the only one today, is always critical.
          if (IsCritical(source)) context.Errors.CriticalErrorReceived.Call(answer.Error);
          co_return;
      }
    }
  }

 private:
  // Forgets the grant, so that the state machine asks the account service for another one.
  static Work AskForNewGrant(NetworkContext& context, NetworkPeerModel& model, AwaitComponent& waiter) {
    co_await WaitAfterRefusal(context, model, waiter);
    model.Dispose();
    model.Start();
  }

  // Trying again wouldn't help. So this tells the game that it has to be loaded again.
  static void OnRoomFailed(NetworkErrorsModel& errors, const NetworkError& error) {
    errors.Add(error);
    errors.CriticalErrorReceived.Call(fmt::format("received network error = {0} to restart game", error.ToString()));
  }
};

bool HasHost(const NetworkModel& model) {
  return model.IsHostRunning() && model.UserPeer.IsActive();
}

}  // namespace

// The host sends and receives all packets. If it fails, the state machine starts another one.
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

// Connects the player to the game server, and signs the player in there. ConnectionData comes from the account service,
// and says where the game server is.
NetworkPeerStateMachineDescription CreateUserDescription() {
  using enum NetworkPeerState;
  const auto hasData = [](const NetworkModel& model) { return model.UserPeer.ConnectionData.has_value(); };
  const auto hasNoData = [](const NetworkModel& model) { return !model.UserPeer.ConnectionData; };
  const auto hasConnection = [](const NetworkModel& model) { return model.UserPeer.HasConnection; };
  const auto hasNoConnection = [](const NetworkModel& model) { return !model.UserPeer.HasConnection; };

  // The host is the part of the client that sends and receives all packets. If none is running, the state machine goes
  // to Disabled, whatever state it is in. So the conditions below needn't ask for a host.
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
