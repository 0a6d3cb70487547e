#include "Orvane.Framework/Network.Client/NetworkProtocol.h"

#include <limits>

#include "Orvane.Framework/Streams/BinaryReadStream.h"

namespace Framework {
namespace {

constexpr std::int32_t MaxId = std::numeric_limits<std::int32_t>::max();

// Every packet begins with its type, which is one of these.
namespace Client {
constexpr std::uint8_t Authorize = 0, Request = 1, Last = Request;
}
namespace Server {
constexpr std::uint8_t Push = 0, Ack = 1, Fail = 2, Last = Fail;
}

}  // namespace

void NetworkProtocol::WriteClientHeader(std::uint8_t type, std::int32_t requestId) {
  _stream.Reset();
  _stream.WriteByte(type, 0, Client::Last);
  _stream.WriteInt(requestId, 0, MaxId);
}

// Signs the player in at the game server. `destination` and `peer` are both the player's id: the format has two fields
// for it, and the server only accepts the same id in both.
PacketData NetworkProtocol::EncodeAuthorize(std::int32_t requestId, std::string_view destination, std::string_view peer,
                                            std::string_view token) {
  WriteClientHeader(Client::Authorize, requestId);
  _stream.WriteString(destination);
  _stream.WriteString(peer);
  _stream.WriteString(token);
  return PacketData(_stream.Written());
}

PacketData NetworkProtocol::EncodeRequest(std::int32_t requestId, std::span<const std::uint8_t> bytes) {
  WriteClientHeader(Client::Request, requestId);
  _stream.WriteByteArray(bytes);
  return PacketData(_stream.Written());
}

std::optional<ClientPacket> NetworkProtocol::TryDecodeClientPacket(std::span<const std::uint8_t> bytes) {
  BinaryReadStream stream(bytes);
  std::uint8_t type;
  std::int32_t requestId;
  if (!stream.TryReadByte(type, 0, Client::Last) || !stream.TryReadInt(requestId, 0, MaxId)) return std::nullopt;

  if (type == Client::Authorize) {  // signs the player in; Destination and Peer are both the player's id
    ClientAuthorizePacket packet{.Id = requestId, .Destination = {}, .Peer = {}, .Token = {}};
    const bool isRead = stream.TryReadString(packet.Destination) && stream.TryReadString(packet.Peer) &&
                        stream.TryReadString(packet.Token);
    if (!isRead) return std::nullopt;
    return packet;
  }

  ClientRequestPacket packet{.Id = requestId, .Bytes = {}};
  if (!stream.TryReadByteArray(packet.Bytes)) return std::nullopt;
  return packet;
}

// A push is what the server sends without having been asked.
PacketData NetworkProtocol::EncodePush(std::span<const std::uint8_t> bytes) {
  _stream.Reset();
  _stream.WriteByte(Server::Push, 0, Server::Last);
  _stream.WriteByteArray(bytes);
  return PacketData(_stream.Written());
}

// The type says whether the server has accepted the request.
PacketData NetworkProtocol::EncodeReply(std::uint8_t type, std::int32_t requestId,
                                        std::span<const std::uint8_t> bytes) {
  _stream.Reset();
  _stream.WriteByte(type, 0, Server::Last);
  _stream.WriteInt(requestId, 0, MaxId);
  _stream.WriteByteArray(bytes);
  return PacketData(_stream.Written());
}

PacketData NetworkProtocol::EncodeAck(std::int32_t requestId, std::span<const std::uint8_t> bytes) {
  return EncodeReply(Server::Ack, requestId, bytes);
}

PacketData NetworkProtocol::EncodeFail(std::int32_t requestId, std::span<const std::uint8_t> bytes) {
  return EncodeReply(Server::Fail, requestId, bytes);
}

std::optional<ProtocolPacket> NetworkProtocol::TryDecodePacket(std::span<const std::uint8_t> bytes) {
  BinaryReadStream stream(bytes);
  std::uint8_t type;
  if (!stream.TryReadByte(type, 0, Server::Last)) return std::nullopt;
  if (type > Server::Last) return std::nullopt;  // the type takes two bits, which can also be 3

  // A push is what the server sends by itself. It answers no request, so it has no request's number.
  std::int32_t requestId = 0;
  if (type != Server::Push && !stream.TryReadInt(requestId, 0, MaxId)) return std::nullopt;
  std::span<const std::uint8_t> body;
  if (!stream.TryReadByteArray(body)) return std::nullopt;

  if (type == Server::Push) return RequestProtocolPacket{body};  // despite its name, it is no request
  if (type == Server::Ack) return AckProtocolPacket{requestId, body};
  return FailProtocolPacket{requestId, body};
}

}  // namespace Framework
