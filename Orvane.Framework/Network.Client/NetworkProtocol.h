#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "Orvane.Framework/Network.Client/PacketData.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

// The packets of a session with the game server, for both of its ends.
namespace Framework {

// What was read refers to the bytes that it was read from.

// From the server, on channel 0. Acknowledgements and failures answer the request with the same id.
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

// From the client.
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
  PacketData EncodeAuthorize(std::int32_t id, std::string_view destination, std::string_view peer,
                             std::string_view token);
  PacketData EncodeRequest(std::int32_t id, std::span<const std::uint8_t> bytes);
  static std::optional<ProtocolPacket> TryDecodePacket(std::span<const std::uint8_t> bytes);

  // The server's end.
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
