#include "Orvane.Local.Network/Session/NetworkUpdates.h"

#include "Orvane.Framework/Errors/Errors.h"

namespace Network {

void NetworkHostUpdateSystem::Update(float) {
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

void NetworkPeerUpdateSystem::Update(float) {
  // Kept, for whoever hears of a packet or a reply may stop the host.
  const auto peer = _component.TryGetPeer(_model.Source());
  if (!peer) return;
  // An error in one push or reply does not hold up the others.
  std::exception_ptr error;
  while (true) {
    try {
      const auto packet = peer->Update();
      if (!packet) break;
      std::visit([this](const auto& kind) { Handle(kind); }, *packet);
    } catch (...) {
      if (!error) error = std::current_exception();
    }
  }
  if (error) std::rethrow_exception(error);
}

}  // namespace Network
