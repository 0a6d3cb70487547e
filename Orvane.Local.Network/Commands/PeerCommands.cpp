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

// Error texts with which the game server refuses a peer.
constexpr std::pair<std::string_view, PeerAuthorizeResult::Case> KnownErrors[] = {
    {"\"already_connected\"", PeerAuthorizeResult::AlreadyConnected},
    {"\"disconnect\"", PeerAuthorizeResult::Disconnected},
    {"\"timeout\"", PeerAuthorizeResult::TimedOut},
    {"\"invalid_token\"", PeerAuthorizeResult::InvalidToken},
    {"\"authorization_error\"", PeerAuthorizeResult::AuthorizationError},
    {"\"destination_error\"", PeerAuthorizeResult::DestinationError},
};

}  // namespace

Tools::AwaitModelTask<> StartHostCommand::Run(NetworkContext&, NetworkModel&, NetworkComponent& component) {
  CallComplete(component.Start(_family));
  co_return;
}

void StopHostCommand::Execute(NetworkContext&, NetworkModel&, NetworkComponent& component) {
  component.Dispose();
}

// The peer is the client's end of the connection to the game server.
Tools::AwaitModelTask<> ConnectPeerCommand::Run(NetworkContext&, NetworkModel&, NetworkComponent& component) {
  // If no host is running, there is no peer. The result is then the same as if the host had just stopped.
  //
  // `peer` exists only within this function. Otherwise, it would keep the host in memory if that is stopped during the
  // wait below.
  const auto connect = [&] {
    const auto peer = component.TryGetPeer(_source);
    return peer ? peer->Connect(_address, _port, _startRtt)
                : Framework::ToAsync(ConnectReply(Framework::Left(Framework::HostStoppedReason)));
  };
  const ConnectReply result = co_await connect();
  if (result.IsRight()) {
    CallComplete(Framework::Right(Framework::Unit()));
  } else {
    CallComplete(Framework::Left(std::to_string(result.AsLeft())));
  }
}

// Shows the game server the grant, by which the account service lets the player connect.
Tools::AwaitModelTask<> AuthorizePeerCommand::Run(NetworkContext& context, NetworkModel& model,
                                                  NetworkComponent& component) {
  // If no host is running, there is no peer. The result is then the same as if the connection had been lost.
  //
  // `peer` exists only within this function. Otherwise, it would keep the host in memory if that is stopped during the
  // wait below.
  const auto authorize = [&] {
    const auto peer = component.TryGetPeer(_source);
    return peer ? peer->Authorize(_destination, model.Uid(), _token)
                : Framework::ToAsync(Framework::Reply(Framework::Left(Framework::StringValue("disconnect"))));
  };
  const Framework::Reply reply = co_await authorize();
  if (reply.IsRight()) {
    CallComplete(PeerAuthorizeResult::Success);
    co_return;
  }

  // The session reacts to each known error in its own way. Of any other error, only the text is passed on. The server
  // may have repeated the token in this text, but the token must not appear in logs.
  const std::string error = reply.AsLeft().ToString();
  const std::string printed = Framework::WithoutSecret(error, _token);
  context.Logger.Debug(printed);
  const auto* const known = std::ranges::find(KnownErrors, error, [](const auto& entry) { return entry.first; });
  if (known != std::end(KnownErrors)) {
    CallComplete(known->second);
  } else {
    CallComplete(PeerAuthorizeResult::OtherError, printed);
  }
}

// The connection ends as soon as the server has agreed to it.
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
