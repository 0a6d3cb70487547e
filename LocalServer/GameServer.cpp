#include "LocalServer/GameServer.h"

#include "LocalServer/MessagePackWriter.h"

namespace LocalServer {
namespace {

using namespace Framework;

constexpr std::size_t MaxConnections = 64;
constexpr std::size_t Channels = 2;

constexpr enet_uint32 TimeoutLimit = 64;
constexpr enet_uint32 MinTimeout = 100;
constexpr enet_uint32 MaxTimeout = 2500;
constexpr enet_uint32 RoundTripTime = 5;

}  // namespace

GameServer::GameServer(Handler handler, AddressFamily family, std::uint16_t port)
    : _handler(std::move(handler)), _family(family), _port(port) {
  Open();
}

GameServer::~GameServer() {
  enet_host_destroy(_host);
}

void GameServer::Open() {
  const ENetAddress address = ToEnetAddress(IpAddress::Loopback(_family), _port);
  _host = CreateEnetHost(_family, &address, MaxConnections, Channels);
  _port = _host->address.port;
}

void GameServer::Serve(int milliseconds) {
  const Time now = std::chrono::steady_clock::now();
  SendDueAnswers(now);
  // Clients are near: what gets lost while one connects is soon sent again, and an attempt that was given up
  // soon frees its place.
  for (ENetPeer& peer : std::span(_host->peers, _host->peerCount)) {
    if (peer.state != ENET_PEER_STATE_DISCONNECTED) continue;
    peer.roundTripTime = RoundTripTime;
    enet_peer_timeout(&peer, TimeoutLimit, MinTimeout, MaxTimeout);
  }
  ENetEvent event;
  for (int found = enet_host_service(_host, &event, static_cast<enet_uint32>(milliseconds)); found > 0;
       found = enet_host_check_events(_host, &event)) {
    if (event.type == ENET_EVENT_TYPE_CONNECT) {
      event.peer->data = nullptr;
    } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
      Forget(*event.peer);
    } else {
      Receive(*event.peer, {event.packet->data, event.packet->dataLength}, now);
      enet_packet_destroy(event.packet);
    }
  }
  enet_host_flush(_host);
}

void GameServer::Receive(ENetPeer& connection, std::span<const std::uint8_t> bytes, Time now) {
  const std::optional<ClientPacket> packet = NetworkProtocol::TryDecodeClientPacket(bytes);
  if (!packet) return;
  const auto* authorize = std::get_if<ClientAuthorizePacket>(&*packet);
  const auto* request = std::get_if<ClientRequestPacket>(&*packet);
  const std::int32_t id = authorize ? authorize->Id : request->Id;
  const Reply reply = authorize ? Authorize(connection, *authorize) : Handle(connection, *request);
  _answers.push_back({now + AnswerAfter, &connection, connection.connectID,
                      reply.IsRight() ? _protocol.EncodeAck(id, WriteMessagePack(reply.AsRight()))
                                      : _protocol.EncodeFail(id, WriteMessagePack(reply.AsLeft()))});
  SendDueAnswers(now);
}

Reply GameServer::Authorize(ENetPeer& connection, const ClientAuthorizePacket& packet) {
  if (RefuseWith) return Left(StringValue(*RefuseWith));
  const auto player = _players.find(packet.Destination);
  if (player == _players.end()) return Left(StringValue("destination_error"));
  if (packet.Peer != packet.Destination) return Left(StringValue("authorization_error"));
  if (packet.Token != player->second.Token) return Left(StringValue("invalid_token"));
  // The player comes back before the old connection has timed out.
  if (ENetPeer* old = player->second.Connection; old && old != &connection) {
    Forget(*old);
    enet_peer_disconnect_now(old, 0);
  }
  player->second.Connection = &connection;
  connection.data = &*player;
  return Right(StringValue("ok"));
}

Reply GameServer::Handle(ENetPeer& connection, const ClientRequestPacket& packet) {
  if (!connection.data) return Left(StringValue("authorization_error"));
  BinaryReadStream message(packet.Bytes);
  std::string type;
  if (!message.TryReadString(type, MaxTypeLength)) return Left(StringValue("error"));
  return _handler(static_cast<Players::value_type*>(connection.data)->first, type, message);
}

void GameServer::SendDueAnswers(Time now) {
  while (!_answers.empty() && _answers.front().Due <= now) {
    const Answer& answer = _answers.front();
    if (answer.Connection->connectID == answer.ConnectId) SendReliable(*answer.Connection, 0, answer.Packet.Bytes());
    _answers.pop_front();
  }
}

bool GameServer::Push(const std::string& uid, const Bytes& payload, std::uint8_t channel) {
  const auto player = _players.find(uid);
  if (player == _players.end() || !player->second.Connection) return false;
  ENetPeer& connection = *player->second.Connection;
  if (channel != 0) {
    SendReliable(connection, channel, payload);
    return true;
  }
  // It must not overtake an answer that is held back.
  const Time now = std::chrono::steady_clock::now();
  _answers.push_back({now + AnswerAfter, &connection, connection.connectID, _protocol.EncodePush(payload)});
  SendDueAnswers(now);
  return true;
}

bool GameServer::IsSending() const {
  return std::ranges::any_of(std::span(_host->peers, _host->peerCount), [](const ENetPeer& peer) {
    return peer.state == ENET_PEER_STATE_CONNECTED && peer.reliableDataInTransit > 0;
  });
}

void GameServer::Cut(std::uint32_t reason) {
  for (ENetPeer& peer : std::span(_host->peers, _host->peerCount)) {
    Forget(peer);
    enet_peer_disconnect_now(&peer, reason);
  }
}

void GameServer::Restart() {
  for (ENetPeer& peer : std::span(_host->peers, _host->peerCount)) Forget(peer);
  _answers.clear();
  enet_host_destroy(_host);
  Open();
}

void GameServer::Forget(ENetPeer& connection) {
  auto* player = static_cast<Players::value_type*>(std::exchange(connection.data, nullptr));
  if (!player || player->second.Connection != &connection) return;
  player->second.Connection = nullptr;
  Disconnected.Raise(player->first);
}

}  // namespace LocalServer
