#include "LocalServer/GameServer.h"

#include <fmt/format.h>

#include "Orvane.Framework/MessagePack/MessagePackWriter.h"

namespace LocalServer {
namespace {

using namespace Framework;

constexpr std::size_t MaxConnections = 128;
constexpr std::size_t MaxStrangers = 32;  // connections that nobody has signed in by
constexpr std::size_t Channels = 2;
constexpr std::size_t MaxPacket = 4 << 20, MaxWaiting = 1 << 20;  // bytes of one connection
constexpr std::chrono::milliseconds TurnTime{5};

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
  try {
    _host = CreateEnetHost(_family, &address, MaxConnections, Channels);
  } catch (const InvalidOperationError&) {
    throw InvalidOperationError(fmt::format("The game server can't listen at port {0}", _port));
  }
  _host->maximumPacketSize = MaxPacket;
  _host->maximumWaitingData = MaxWaiting;
  _port = _host->address.port;
  _freeAt.assign(MaxConnections, {});
  _keptRoomAt = {};
}

void GameServer::Serve(int milliseconds) {
  const Time now = std::chrono::steady_clock::now();
  SendDueAnswers(now);
  if (now - _keptRoomAt >= std::chrono::milliseconds(1)) KeepRoom(now);
  // The connections take turns, each with one message, until the time is up; what is left waits for the next call. That
  // hears everybody anew before it answers; else it need not, which would lose the first message of whoever is just
  // connecting.
  if (std::exchange(_isBehind, false)) enet_host_service(_host, nullptr, 0);
  ENetEvent event;
  int found = enet_host_service(_host, &event, static_cast<enet_uint32>(milliseconds));
  for (const Time end = std::chrono::steady_clock::now() + TurnTime; found > 0;
       found = _isBehind ? 0 : enet_host_check_events(_host, &event)) {
    if (event.type == ENET_EVENT_TYPE_DISCONNECT) Forget(*event.peer);
    if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
    Receive(*event.peer, {event.packet->data, event.packet->dataLength}, now);
    enet_packet_destroy(event.packet);
    _isBehind = std::chrono::steady_clock::now() > end;
  }
  enet_host_flush(_host);
}

int GameServer::RestTime() const {
  if (_isBehind) return 0;
  return _answers.empty() && IsQuiet(*_host) ? QuietTime : 1;
}

void GameServer::KeepRoom(Time now) {
  _keptRoomAt = now;
  std::vector<std::pair<Time, ENetPeer*>> strangers;
  for (std::size_t i = 0; i < MaxConnections; ++i) {
    ENetPeer& peer = _host->peers[i];
    if (peer.state == ENET_PEER_STATE_DISCONNECTED) {
      // Clients are near: what gets lost while one connects is soon sent again, and an attempt that was given up soon
      // frees its place.
      peer.roundTripTime = RoundTripTime;
      enet_peer_timeout(&peer, TimeoutLimit, MinTimeout, MaxTimeout);
      _freeAt[i] = now;
    } else if (!peer.data) {
      strangers.emplace_back(_freeAt[i], &peer);
    }
  }
  if (strangers.size() <= MaxStrangers) return;
  std::ranges::sort(strangers);
  strangers.resize(strangers.size() - MaxStrangers);
  for (const auto& [since, peer] : strangers) {
    Forget(*peer);
    enet_peer_disconnect_now(peer, 0);
  }
}

void GameServer::Receive(ENetPeer& connection, std::span<const std::uint8_t> bytes, Time now) {
  const std::optional<ClientPacket> packet = NetworkProtocol::TryDecodeClientPacket(bytes);
  if (!packet) return;
  const auto* authorize = std::get_if<ClientAuthorizePacket>(&*packet);
  const auto* request = std::get_if<ClientRequestPacket>(&*packet);
  const std::int32_t id = authorize ? authorize->Id : request->Id;
  const Reply reply = authorize ? Authorize(connection, *authorize) : Handle(connection, *request);
  _answers.push_back({now + AnswerAfter, &connection,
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
  if (player->second.Connection == &connection) return Right(StringValue("ok"));
  // The player comes back before the old connection has timed out.
  if (ENetPeer* const old = player->second.Connection) {
    Forget(*old);
    enet_peer_disconnect_now(old, 0);
  }
  // Another has signed in by this one before.
  Forget(connection);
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
    SendReliable(*_answers.front().Connection, 0, _answers.front().Packet.Bytes());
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
  _answers.push_back({now + AnswerAfter, &connection, _protocol.EncodePush(payload)});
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
  enet_host_destroy(_host);
  Open();
}

void GameServer::Forget(ENetPeer& connection) {
  std::erase_if(_answers, [&](const Answer& answer) { return answer.Connection == &connection; });
  auto* player = static_cast<Players::value_type*>(std::exchange(connection.data, nullptr));
  if (!player) return;
  player->second.Connection = nullptr;
  Disconnected.Raise(player->first);
}

}  // namespace LocalServer
