#include "Orvane.Local.Network/Session/NetworkComponent.h"

#include <fmt/format.h>

#include <exception>

#include "Orvane.Framework/Network.Client/EnetHost.h"

namespace Network {
namespace {

constexpr std::int32_t RequestTimeout = 3000;  // milliseconds

}  // namespace

// The host and its peer are kept in memory together as long as anybody uses one of them.
struct NetworkComponent::Running {
  std::unique_ptr<Framework::IHost> Host;
  Framework::NetworkPeer UserPeer;
};

HostFactory CreateHostFactory(const ConnectionParams& params, const Framework::INow& now) {
  return [&] {  // the caller keeps `params` and `now` as long as this
    return std::make_unique<Framework::EnetHost>(
        Framework::EnetHostOptions{params.MaxConnections, params.UdpUpdateTime, params.EnetMinTimeout,
                                   params.EnetMaxTimeout},
        now);
  };
}

NetworkComponent::NetworkComponent(HostFactory hostFactory, const Framework::INow& now, INetworkLogger& logger)
    : _hostFactory(std::move(hostFactory)), _now(now), _logger(logger) {}

NetworkComponent::~NetworkComponent() = default;

bool NetworkComponent::Start(Framework::AddressFamily family) {
  std::unique_ptr<Framework::IHost> host = _hostFactory();
  bool hasStarted = false;
  try {
    hasStarted = host->Start(family);
  } catch (const std::exception& error) {
    _logger.Error(error.what());
  }

  if (hasStarted) {
    Framework::ITransportPeer& transport = host->Create();
    _running.reset(new Running{std::move(host), {transport, _now, RequestTimeout}});
  }
  _logger.Debug(fmt::format("[NetworkComponent] Start({0}) | started={1}",
                            family == Framework::AddressFamily::IPv6 ? "IPv6" : "IPv4", hasStarted));
  return hasStarted;
}

void NetworkComponent::Dispose() {
  // Disconnecting the peer ends its requests, and the code that waits for them continues at once. This code must not
  // find the old host here any more, so empty _running first.
  if (const auto running = std::exchange(_running, nullptr)) {
    running->UserPeer.DisconnectNow();
    running->Host->Stop();
    running->UserPeer.Dispose();
  }
  _logger.Debug("[NetworkComponent] Dispose() | peers=0 host=null");
}

// The host and its peer stay in memory as long as the caller keeps the pointer.
std::shared_ptr<Framework::IHost> NetworkComponent::Host() const {
  if (!_running) return nullptr;
  return {_running, _running->Host.get()};
}

std::shared_ptr<Framework::NetworkPeer> NetworkComponent::TryGetPeer(NetworkSource source) const {
  if (!_running || source != NetworkSource::User) return nullptr;
  return {_running, &_running->UserPeer};
}

}  // namespace Network
