#pragma once

#include <functional>
#include <memory>

#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Orvane.Local.Network/NetworkLogger.h"
#include "Orvane.Local.Network/NetworkSource.h"
#include "Orvane.Local.Network/Options/ConnectionParams.h"

namespace Network {

using HostFactory = std::function<std::unique_ptr<Framework::IHost>()>;
// Keep `params` and `now` as long as you use the returned function, or a host that it has made.
HostFactory CreateHostFactory(const ConnectionParams& params, const Framework::INow& now);

// Owns the client's end of the line to the game server: the host, which sends and receives in a thread of its own, and
// the user's peer, which is the connection.
class NetworkComponent {
 public:
  NetworkComponent(HostFactory hostFactory, const Framework::INow& now, INetworkLogger& logger);
  ~NetworkComponent();

  // No host may be running yet. Returns false if the host couldn't start.
  bool Start(Framework::AddressFamily family);
  // Requests that still wait for an answer fail with "disconnect".
  void Dispose();

  // Both functions return null while no host runs. Keep the returned pointer as long as you use the host or the peer.
  // Otherwise, both could be destroyed meanwhile, because a listener may call Dispose.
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
