#pragma once

#include <span>

#include "Orvane.Framework/Replication/Data.h"
#include "Orvane.Local.Network/Session/NetworkPeerModel.h"
#include "Orvane.Local.Shared/Events/EventHandlers.h"
#include "Orvane.Tools/Controllers/Controllers.h"

namespace Zendrik::Game {

// Handles what the game server sends by itself: events, and the part of the player's state that only the server may
// change (ReadOnly).
class UserEntityController final : public Tools::IController {
 public:
  UserEntityController(const Network::NetworkPeerModel& peer, Shared::EventHandlers& events,
                       Framework::Replication::IData& readOnly)
      : _peer(peer), _events(events), _readOnly(readOnly) {}

  void Activate() override;
  void Deactivate() override;

 private:
  void OnPacket(const Framework::ReceivedNetworkPeerPacket& packet) { Handle(packet.Bytes); }
  void OnUnreliablePacket(const Framework::UnreliableReceivedNetworkPeerPacket& packet) { Handle(packet.Bytes); }
  void Handle(std::span<const std::uint8_t> push);

  const Network::NetworkPeerModel& _peer;
  Shared::EventHandlers& _events;
  Framework::Replication::IData& _readOnly;
  Framework::Subscription _packetReceived;
  Framework::Subscription _unreliablePacketReceived;
};

}  // namespace Zendrik::Game
