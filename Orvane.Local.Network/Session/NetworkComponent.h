#pragma once

#include <functional>
#include <memory>

#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Orvane.Local.Network/NetworkLogger.h"
#include "Orvane.Local.Network/NetworkSource.h"
#include "Orvane.Local.Network/Options/ConnectionParams.h"

namespace Network {

using HostFactory = std::function<std::unique_ptr<Framework::IHost>()>;
// Returns a function that makes hosts for the ENet protocol. The parameters and the clock must exist as long as it
// does, and as long as its hosts.
HostFactory CreateHostFactory(const ConnectionParams& params, const Framework::INow& now);

// Owns the client's end of the line to the game server: the host, which sends and receives in a thread of its own, and
// the user's peer, which is the connection.
class NetworkComponent {
 public:
  NetworkComponent(HostFactory hostFactory, const Framework::INow& now, INetworkLogger& logger);
  ~NetworkComponent();

  // Starts a host. There must be none yet. Returns false if it couldn't start.
  bool Start(Framework::AddressFamily family);
  // Disconnects the peer and stops the host. Requests that still wait for an answer fail with "disconnect".
  void Dispose();

  // Both return null while no host runs. Dispose may be called while the host or peer is being used, for example by
  // somebody who hears of a packet. So keep the returned pointer until the call has returned: it keeps them in memory.
  std::shared_ptr<Framework::IHost> Host() const;
  std::shared_ptr<Framework::NetworkPeer> TryGetPeer(NetworkSource source) const;

 private:
  struct Running;

  HostFactory _hostFactory;
  const Framework::INow& _now;
  INetworkLogger& _logger;
  std::shared_ptr<Running> _running;
};

}  // namespace Network
