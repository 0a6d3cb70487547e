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

// What the server sends on channel 0. The server sends a RequestProtocolPacket by itself. The other two are answers to
// the client's request with the number Id: the server has accepted it (AckProtocolPacket) or refused it
// (FailProtocolPacket).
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

// The Encode functions write a packet. The TryDecode functions read one, and return nothing if it is damaged.
class NetworkProtocol {
 public:
  // The client writes its packets with these functions, and reads the server's packets.
  PacketData EncodeAuthorize(std::int32_t id, std::string_view destination, std::string_view peer,
                             std::string_view token);
  PacketData EncodeRequest(std::int32_t id, std::span<const std::uint8_t> bytes);
  static std::optional<ProtocolPacket> TryDecodePacket(std::span<const std::uint8_t> bytes);

  // The server writes its packets with these functions, and reads the client's packets.
  PacketData EncodePush(std::span<const std::uint8_t> bytes);
  PacketData EncodeAck(std::int32_t id, std::span<const std::uint8_t> bytes);
  PacketData EncodeFail(std::int32_t id, std::span<const std::uint8_t> bytes);
  static std::optional<ClientPacket> TryDecodeClientPacket(std::span<const std::uint8_t> bytes);

 private:
  void WriteClientHeader(std::uint8_t type, std::int32_t id);
  PacketData EncodeReply(std::uint8_t type, std::int32_t id, std::span<const std::uint8_t> bytes);

  BinaryWriteStream _stream;
};

}  // namespace Framework
