#include "Orvane.Local.Network/Session/NetworkComponent.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Network.Client/EnetHost.h"

namespace Network {
namespace {

constexpr std::int32_t RequestTimeout = 3000;

}  // namespace

struct NetworkComponent::Running {
  std::unique_ptr<Framework::IHost> Host;
  Framework::NetworkPeer UserPeer;
};

HostFactory CreateHostFactory(const ConnectionParams& params, const Framework::INow& now) {
  return [&] {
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
  } catch (const Framework::Error& error) {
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
  if (const auto running = std::exchange(_running, nullptr)) {
    running->UserPeer.DisconnectNow();
    running->Host->Stop();
    running->UserPeer.Dispose();
  }
  _logger.Debug("[NetworkComponent] Dispose() | peers=0 host=null");
}

std::shared_ptr<Framework::IHost> NetworkComponent::Host() const {
  return _running ? std::shared_ptr<Framework::IHost>(_running, _running->Host.get()) : nullptr;
}

std::shared_ptr<Framework::NetworkPeer> NetworkComponent::TryGetPeer(NetworkSource source) const {
  if (!_running || source != NetworkSource::User) return nullptr;
  return {_running, &_running->UserPeer};
}

}  // namespace Network
