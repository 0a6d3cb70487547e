#pragma once

#include <functional>
#include <memory>

#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Orvane.Local.Network/NetworkLogger.h"
#include "Orvane.Local.Network/NetworkSource.h"
#include "Orvane.Local.Network/Options/ConnectionParams.h"

namespace Network {

using HostFactory = std::function<std::unique_ptr<Framework::IHost>()>;
// Makes ENet hosts. The parameters and the clock outlive them.
HostFactory CreateHostFactory(const ConnectionParams& params, const Framework::INow& now);

// Owns the host and its one peer, that of the user.
class NetworkComponent {
 public:
  NetworkComponent(HostFactory hostFactory, const Framework::INow& now, INetworkLogger& logger);
  ~NetworkComponent();

  // Called while no host is set. False when the host did not start, whatever the reason.
  bool Start(Framework::AddressFamily family);
  // Disconnects and stops the host. Requests that still wait end as disconnected.
  void Dispose();

  // Both are nothing while no host runs. Who calls an operation that others may answer by disposing this component
  // holds the pointer for so long.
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
