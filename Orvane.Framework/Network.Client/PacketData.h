#pragma once

#include <cstdint>
#include <memory>
#include <span>

struct _ENetPacket;

namespace Framework {

// The bytes of one packet, on their way between ENet and the main thread without being copied.
class PacketData {
 public:
  PacketData() = default;
  explicit PacketData(std::span<const std::uint8_t> bytes);
  explicit PacketData(_ENetPacket* packet) : _packet(packet) {}

  std::span<const std::uint8_t> Bytes() const;
  // Hands it over to ENet.
  _ENetPacket* Release() { return _packet.release(); }

 private:
  struct Destroy {
    void operator()(_ENetPacket* packet) const;
  };

  std::unique_ptr<_ENetPacket, Destroy> _packet;
};

}  // namespace Framework
