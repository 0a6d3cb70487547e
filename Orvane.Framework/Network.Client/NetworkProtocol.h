#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "Orvane.Framework/Network.Client/PacketData.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

// The packets that client and game server send each other. NetworkProtocol writes and reads them for both sides.
//
// A packet that was read points into the bytes from which it was read. So it must not be used after these bytes are
// destroyed.
namespace Framework {

// What the server sends on channel 0: a RequestProtocolPacket by itself, and the others as answers to the client's
// request with the number Id, which it has accepted (Ack) or refused (Fail).
struct RequestProtocolPacket {
  std::span<const std::uint8_t> Bytes;
};
struct AckProtocolPacket {
  std::int32_t Id;
  std::span<const std::uint8_t> Bytes;
};
struct FailProtocolPacket {
  std::int32_t Id;
  std::span<const std::uint8_t> Bytes;
};
using ProtocolPacket = std::variant<RequestProtocolPacket, AckProtocolPacket, FailProtocolPacket>;

// What the client sends: first a ClientAuthorizePacket, which signs the player in, and then requests.
struct ClientAuthorizePacket {
  std::int32_t Id;
  std::string Destination;
  std::string Peer;
  std::string Token;
};
struct ClientRequestPacket {
  std::int32_t Id;
  std::span<const std::uint8_t> Bytes;
};
using ClientPacket = std::variant<ClientAuthorizePacket, ClientRequestPacket>;

class NetworkProtocol {
 public:
  // For the client.
  PacketData EncodeAuthorize(std::int32_t requestId, std::string_view destination, std::string_view peer,
                             std::string_view token);
  PacketData EncodeRequest(std::int32_t requestId, std::span<const std::uint8_t> bytes);
  static std::optional<ProtocolPacket> TryDecodePacket(std::span<const std::uint8_t> bytes);

  // For the server.
  PacketData EncodePush(std::span<const std::uint8_t> bytes);
  PacketData EncodeAck(std::int32_t requestId, std::span<const std::uint8_t> bytes);
  PacketData EncodeFail(std::int32_t requestId, std::span<const std::uint8_t> bytes);
  static std::optional<ClientPacket> TryDecodeClientPacket(std::span<const std::uint8_t> bytes);

 private:
  void WriteClientHeader(std::uint8_t type, std::int32_t requestId);
  PacketData EncodeReply(std::uint8_t type, std::int32_t requestId, std::span<const std::uint8_t> bytes);

  BinaryWriteStream _stream;
};

}  // namespace Framework
