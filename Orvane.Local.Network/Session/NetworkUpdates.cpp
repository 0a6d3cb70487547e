#include "Orvane.Local.Network/Session/NetworkUpdates.h"

#include "Orvane.Framework/Errors/Errors.h"

namespace Network {

void NetworkHostUpdateSystem::Update() {
  while (const auto host = _component.Host()) {
    const auto packet = host->TryGetPacket();
    if (!packet) return;
    if (const auto* exception = std::get_if<Framework::ExceptionHostPacket>(&*packet)) {
      _context.Errors.Add(NetworkError::Host::ExceptionPacket(Framework::Describe(exception->Exception)));
      _model.Stop();
    } else if (std::holds_alternative<Framework::ErrorHostPacket>(*packet)) {
      _context.Errors.Add(NetworkError::Host::ErrorPacket());
      _model.Stop();
    }
  }
}

void NetworkPeerUpdateSystem::Update() {
  // Kept, for whoever hears of a packet or a reply may stop the host.
  const auto peer = _component.TryGetPeer(_model.Source());
  if (!peer) return;
  while (const auto packet = peer->Update()) {
    std::visit([this](const auto& kind) { Handle(kind); }, *packet);
  }
}

}  // namespace Network
