#include "Orvane.Framework/Network.Client/PacketData.h"

#include <enet/enet.h>

namespace Framework {

PacketData::PacketData(std::span<const std::uint8_t> bytes)
    : _packet(enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE)) {}

std::span<const std::uint8_t> PacketData::Bytes() const {
  return {_packet->data, _packet->dataLength};
}

void PacketData::Destroy::operator()(_ENetPacket* packet) const {
  enet_packet_destroy(packet);
}

}  // namespace Framework
