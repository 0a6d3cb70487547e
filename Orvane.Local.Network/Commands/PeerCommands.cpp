#include "Orvane.Local.Network/Commands/PeerCommands.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Text/Secrets.h"
#include "Orvane.Local.Network/NetworkContext.h"
#include "Orvane.Local.Network/Session/NetworkComponent.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"

namespace Network::Commands {
namespace {

using ConnectReply = Framework::IEither<std::int32_t, Framework::Unit>;

}  // namespace

Tools::AwaitModelTask<> StartHostCommand::Run(NetworkContext&, NetworkModel&, NetworkComponent& component) {
  CallComplete(component.Start(_family));
  co_return;
}

void StopHostCommand::Execute(NetworkContext&, NetworkModel&, NetworkComponent& component) {
  component.Dispose();
}

// Without a host, the next two end as if it had just stopped: whoever waits goes on and tries again.

Tools::AwaitModelTask<> ConnectPeerCommand::Run(NetworkContext&, NetworkModel&, NetworkComponent& component) {
  const auto start = [&] {
    const auto peer = component.TryGetPeer(_source);
    return peer ? peer->Connect(_address, _port, _startRtt)
                : Framework::ToAsync(ConnectReply(Framework::Left(Framework::HostStoppedReason)));
  };
  const ConnectReply result = co_await start();
  if (result.IsRight()) {
    CallComplete(Framework::Right(Framework::Unit()));
  } else {
    CallComplete(Framework::Left(std::to_string(result.AsLeft())));
  }
}

Tools::AwaitModelTask<> AuthorizePeerCommand::Run(NetworkContext& context, NetworkModel& model,
                                                  NetworkComponent& component) {
  const auto start = [&] {
    const auto peer = component.TryGetPeer(_source);
    return peer ? peer->Authorize(_destination, model.Uid(), _token)
                : Framework::ToAsync(Framework::Reply(Framework::Left(Framework::StringValue("disconnect"))));
  };
  const Framework::Reply reply = co_await start();
  if (reply.IsRight()) {
    CallComplete(PeerAuthorizeResult::Success);
    co_return;
  }
  const std::string error = reply.AsLeft().ToString();
  const std::string printed = Framework::WithoutSecret(error, _token);
  context.Logger.Debug(printed);
  static constexpr std::pair<std::string_view, PeerAuthorizeResult::Case> Cases[] = {
      {"\"already_connected\"", PeerAuthorizeResult::AlreadyConnected},
      {"\"disconnect\"", PeerAuthorizeResult::Disconnected},
      {"\"timeout\"", PeerAuthorizeResult::TimedOut},
      {"\"invalid_token\"", PeerAuthorizeResult::InvalidToken},
      {"\"authorization_error\"", PeerAuthorizeResult::AuthorizationError},
      {"\"destination_error\"", PeerAuthorizeResult::DestinationError},
  };
  const auto* known = std::ranges::find(Cases, error, [](const auto& entry) { return entry.first; });
  if (known != std::end(Cases)) {
    CallComplete(known->second);
  } else {
    CallComplete(PeerAuthorizeResult::OtherError, printed);
  }
}

void DisconnectPeerCommand::Execute(NetworkContext& context, NetworkModel&, NetworkComponent& component) {
  if (const auto peer = component.TryGetPeer(_source)) {
    peer->Disconnect();
  } else {
    context.Logger.Error("try to disconnect not connected peer: " + ToString(_source));
  }
}

void DisconnectNowPeerCommand::Execute(NetworkContext& context, NetworkModel&, NetworkComponent& component) {
  if (const auto peer = component.TryGetPeer(_source)) {
    peer->DisconnectNow();
  } else {
    context.Logger.Error(fmt::format("Try to disconnect peer = {0}, but peer not found", ToString(_source)));
  }
}

}  // namespace Network::Commands
