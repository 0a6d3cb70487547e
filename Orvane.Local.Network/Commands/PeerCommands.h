#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Orvane.Local.Network/Commands/NetworkCommand.h"
#include "Orvane.Local.Network/NetworkSource.h"

// Commands (NetworkCommand.h) for the connection to the game server. The host sends and receives all packets, and the
// peer is the connection itself.
namespace Network {

// Right means that the peer is connected. Left says why it isn't.
using PeerConnectResult = Framework::IEither<std::string, Framework::Unit>;

// The game server's answer when a peer shows it the grant. The grant is the account service's permission to connect.
struct PeerAuthorizeResult {
  enum Case {
    Success,
    AlreadyConnected,
    Disconnected,
    TimedOut,
    InvalidToken,
    AuthorizationError,
    DestinationError,
    OtherError,
  };
  Case Kind;
  std::string Error;  // what the server said, if it is an OtherError
};

namespace Commands {

class StartHostCommand final : public NetworkCommand<bool> {
 public:
  explicit StartHostCommand(Framework::AddressFamily family) : _family(family) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  Framework::AddressFamily _family;
};

class StopHostCommand final : public INetworkCommand {
 public:
  void Execute(NetworkContext&, NetworkModel&, NetworkComponent&) override;
};

class ConnectPeerCommand final : public NetworkCommand<PeerConnectResult> {
 public:
  ConnectPeerCommand(NetworkSource source, const Framework::IpAddress& address, std::int32_t port,
                     std::int32_t startRtt)
      : _source(source), _address(address), _port(port), _startRtt(startRtt) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  NetworkSource _source;
  Framework::IpAddress _address;
  std::int32_t _port;
  std::int32_t _startRtt;
};

class AuthorizePeerCommand final : public NetworkCommand<PeerAuthorizeResult> {
 public:
  AuthorizePeerCommand(NetworkSource source, std::string destination, std::string token)
      : _source(source), _destination(std::move(destination)), _token(std::move(token)) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  NetworkSource _source;
  std::string _destination;
  std::string _token;
};

class DisconnectPeerCommand final : public INetworkCommand {
 public:
  explicit DisconnectPeerCommand(NetworkSource source) : _source(source) {}
  void Execute(NetworkContext&, NetworkModel&, NetworkComponent&) override;

 private:
  NetworkSource _source;
};

class DisconnectNowPeerCommand final : public INetworkCommand {
 public:
  explicit DisconnectNowPeerCommand(NetworkSource source) : _source(source) {}
  void Execute(NetworkContext&, NetworkModel&, NetworkComponent&) override;

 private:
  NetworkSource _source;
};

}  // namespace Commands
}  // namespace Network
