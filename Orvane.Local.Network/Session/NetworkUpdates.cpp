#include "Orvane.Local.Network/Session/NetworkUpdates.h"

#include "Orvane.Framework/Errors/Errors.h"

namespace Network {

void NetworkHostUpdateSystem::Update(float) {
  while (const auto host = _component.Host()) {
    const auto packet = host->TryGetPacket();
    if (!packet) return;

    if (const auto* exception = std::get_if<Framework::ExceptionHostPacket>(&*packet)) {
      try {
        std::rethrow_exception(exception->Exception);
      } catch (...) {
        // The error is added here, within the catch block, because only here can the log also show where the exception
        // was thrown.
        _context.Errors.Add(NetworkError::Host::ExceptionPacket(Framework::Describe(exception->Exception)));
      }
      _model.Stop();
    } else if (std::holds_alternative<Framework::ErrorHostPacket>(*packet)) {
      _context.Errors.Add(NetworkError::Host::ErrorPacket());
      _model.Stop();
    }
  }
}

void NetworkPeerUpdateSystem::Update(float) {
  // A listener that gets a packet or an answer may stop the host. This pointer keeps the peer in memory until the end.
  const auto peer = _component.TryGetPeer(_model.Source());
  if (!peer) return;

  // If handling one packet fails, the other packets are still handled. The first error is thrown in the end.
  std::exception_ptr firstError;
  while (true) {
    try {
      const auto packet = peer->Update();
      if (!packet) break;
      std::visit([this](const auto& kind) { Handle(kind); }, *packet);
    } catch (...) {
      if (!firstError) firstError = std::current_exception();
    }
  }
  if (firstError) std::rethrow_exception(firstError);
}

}  // namespace Network
