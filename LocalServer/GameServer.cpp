#include "LocalServer/GameServer.h"

#include <fmt/format.h>

#include "Orvane.Framework/MessagePack/MessagePackWriter.h"

namespace LocalServer {
namespace {

using namespace Framework;

constexpr std::size_t MaxConnections = 128;
constexpr std::size_t MaxStrangers = 32;  // connections over which nobody has signed in
constexpr std::size_t Channels = 2;
constexpr std::size_t MaxPacket = 4 << 20;        // the largest packet that a client can send, in bytes
constexpr std::size_t MaxWaiting = 1 << 20;       // how many bytes of one connection may wait to be handled
constexpr std::chrono::milliseconds TurnTime{5};  // how long one call of Serve answers messages

// How ENet treats new connections, in milliseconds. Clients run on this machine, so a datagram that is lost can soon be
// sent again. MaxSilence allows for slow lines, over which the game is also tried.
constexpr enet_uint32 RoundTripTime = 5;
constexpr enet_uint32 MaxSilence = 2500;

}  // namespace

GameServer::GameServer(Handler handler, AddressFamily family, std::uint16_t port)
    : _handler(std::move(handler)), _family(family), _port(port) {
  Open();
}

GameServer::~GameServer() {
  enet_host_destroy(_host);
}

// Begins to listen for clients. Throws if the port is taken.
void GameServer::Open() {
  const ENetAddress address = ToEnetAddress(IpAddress::Loopback(_family), _port);
  try {
    _host = CreateEnetHost(_family, &address, MaxConnections, Channels);
  } catch (const InvalidOperationError&) {
    throw InvalidOperationError(fmt::format("The game server can't listen on port {0}", _port));
  }
  _host->maximumPacketSize = MaxPacket;
  _host->maximumWaitingData = MaxWaiting;
  _port = _host->address.port;

  // ENet has a fixed number of places for connections. When a place was last free tells how long its client has been
  // connected. If too many clients haven't signed in, the oldest of them have to go (EndOldStrangers).
  _lastFreeAt.assign(MaxConnections, {});
  _lastMadeRoomAt = {};  // lets the next Serve look at once which places are free
}

// Answers messages that clients have sent, but stops after TurnTime. If there are no messages, waits for one, at most
// for the given number of milliseconds.
void GameServer::Serve(int milliseconds) {
  const Time now = std::chrono::steady_clock::now();
  SendDueAnswers(now);

  // There must always be room for new clients, so this ends old connections over which nobody has signed in. It takes
  // some time, so do it only once a millisecond.
  const bool isDue = now - _lastMadeRoomAt >= std::chrono::milliseconds(1);
  if (isDue) MakeRoomForClients(now);

  // If the last call has left messages, ReceiveAll goes on with these, and they may all be from one busy client. So let
  // ENet fetch those of the others first. Don't do this without need: ENet drops the messages of a new client until it
  // has reported the connection, which only ReceiveAll lets it do. The client then has to send them again.
  if (_hasMessagesLeft) enet_host_service(_host, nullptr, 0);
  ReceiveAll(milliseconds, now);
  enet_host_flush(_host);  // sends the replies
}

// Handles what ENet has received: messages, and the ends of connections. If there is nothing, waits up to this long. If
// there are more messages than can be handled within TurnTime, leaves them for the next call, so that the server can do
// other things meanwhile.
void GameServer::ReceiveAll(int milliseconds, Time now) {
  _hasMessagesLeft = false;
  ENetEvent event;
  int found = enet_host_service(_host, &event, static_cast<enet_uint32>(milliseconds));
  const Time end = std::chrono::steady_clock::now() + TurnTime;
  while (found > 0) {
    if (event.type == ENET_EVENT_TYPE_DISCONNECT) Forget(*event.peer);
    if (event.type == ENET_EVENT_TYPE_RECEIVE) {
      Receive(*event.peer, {event.packet->data, event.packet->dataLength}, now);
      enet_packet_destroy(event.packet);
      _hasMessagesLeft = std::chrono::steady_clock::now() > end;
      if (_hasMessagesLeft) return;
    }
    found = enet_host_check_events(_host, &event);
  }
}

// Returns how many milliseconds the caller may wait at most before it calls Serve again, if nothing arrives.
int GameServer::RestTime() const {
  if (_hasMessagesLeft) return 0;
  const bool isQuiet = _answers.empty() && IsQuiet(*_host);
  return isQuiet ? QuietTime : 1;
}

// The number of connections is limited. Makes sure that new clients can always connect.
void GameServer::MakeRoomForClients(Time now) {
  _lastMadeRoomAt = now;
  PreparePlaces(now);
  EndOldStrangers();
}

// Prepares the free places for the next clients, again and again. ENet has a fixed number of places for connections,
// which it calls peers. A place is free, or has the connection of one client.
void GameServer::PreparePlaces(Time now) {
  for (std::size_t i = 0; i < MaxConnections; ++i) {
    ENetPeer& peer = _host->peers[i];
    const bool isFree = peer.state == ENET_PEER_STATE_DISCONNECTED;
    if (!isFree) continue;

    // Tell ENet how soon the next client at this place is expected to answer. When a connection ends, ENet goes back to
    // its own values, which are far too long for clients on this machine.
    peer.roundTripTime = RoundTripTime;
    enet_peer_timeout(&peer, ENET_PEER_TIMEOUT_LIMIT, MaxSilence, MaxSilence);
    _lastFreeAt[i] = now;  // EndOldStrangers takes this as the time at which the place's next client has connected
  }
}

// Ends the oldest connections over which nobody has signed in, until at most MaxStrangers of these are left.
void GameServer::EndOldStrangers() {
  std::vector<std::pair<Time, ENetPeer*>> strangers;  // with the time at which they have connected
  for (std::size_t i = 0; i < MaxConnections; ++i) {
    ENetPeer& peer = _host->peers[i];
    const bool isConnected = peer.state != ENET_PEER_STATE_DISCONNECTED;
    const bool hasSignedIn = peer.data;  // Authorize has set it to the player
    // _lastFreeAt is when this place was last free. The client has connected right after that.
    if (isConnected && !hasSignedIn) strangers.emplace_back(_lastFreeAt[i], &peer);
  }
  if (strangers.size() <= MaxStrangers) return;

  std::ranges::sort(strangers);  // the oldest first
  strangers.resize(strangers.size() - MaxStrangers);
  for (const auto& [since, peer] : strangers) {
    Forget(*peer);
    enet_peer_disconnect_now(peer, 0);
  }
}

// Handles a packet that has arrived, and sends the reply. Ignores bytes that are not a packet.
void GameServer::Receive(ENetPeer& connection, std::span<const std::uint8_t> bytes, Time now) {
  const std::optional<ClientPacket> packet = NetworkProtocol::TryDecodeClientPacket(bytes);
  if (!packet) return;

  // A packet is either a sign-in or a message. The reply gets the packet's id, so that the client knows to which packet
  // it belongs.
  const auto* const signIn = std::get_if<ClientAuthorizePacket>(&*packet);
  const auto* const message = std::get_if<ClientRequestPacket>(&*packet);
  const std::int32_t id = signIn ? signIn->Id : message->Id;
  _heldPushes.emplace();
  const Reply reply = signIn ? Authorize(connection, *signIn) : Handle(connection, *message);
  const auto pushes = std::exchange(_heldPushes, std::nullopt);

  // Right means that the server has accepted the packet, and Left that it has refused it.
  PacketData answer = reply.IsRight() ? _protocol.EncodeAck(id, WriteMessagePack(reply.AsRight()))
                                      : _protocol.EncodeFail(id, WriteMessagePack(reply.AsLeft()));
  SendInTurn(connection, std::move(answer), now);
  for (const auto& [uid, payload] : *pushes) Push(uid, payload);
}

// Signs a player in over this connection, if the packet has the player's token. Both the client and this server have
// got the token from the account service.
Reply GameServer::Authorize(ENetPeer& connection, const ClientAuthorizePacket& packet) {
  if (RefuseWith) return Left(StringValue(*RefuseWith));  // only set to test how the client copes with it

  const auto player = _players.find(packet.Destination);
  if (player == _players.end()) return Left(StringValue("destination_error"));
  // The packet contains two names, Peer and Destination. Both must be the player's uid.
  if (packet.Peer != packet.Destination) return Left(StringValue("authorization_error"));
  if (packet.Token != player->second.Token) return Left(StringValue("invalid_token"));

  const bool hasSignedInBefore = player->second.Connection == &connection;
  if (!hasSignedInBefore) Link(*player, connection);
  return Right(StringValue("ok"));
}

// Makes this the player's only connection, and links the two, so that each can be found from the other.
void GameServer::Link(Players::value_type& player, ENetPeer& connection) {
  if (ENetPeer* const oldConnection = player.second.Connection) {
    // The old connection may have been cut, and not have timed out yet, or belong to another device. End it now.
    Forget(*oldConnection);
    enet_peer_disconnect_now(oldConnection, 0);
  }
  Forget(connection);  // another player may have signed in over it before

  player.second.Connection = &connection;
  connection.data = &player;
}

// Passes a player's message to the handler, which runs the game's rules, and returns the handler's reply. Refuses the
// message if no player has signed in over this connection.
Reply GameServer::Handle(ENetPeer& connection, const ClientRequestPacket& packet) {
  const bool hasSignedIn = connection.data;
  if (!hasSignedIn) return Left(StringValue("authorization_error"));

  BinaryReadStream message(packet.Bytes);
  std::string type;
  if (!message.TryReadString(type, MaxTypeLength)) return Left(StringValue("error"));
  // The connection's `data` points to the player's entry in _players. The entry's key is the uid.
  const std::string& uid = static_cast<Players::value_type*>(connection.data)->first;
  return _handler(uid, type, message);
}

// Sends the packet after all those that still wait to be sent. Usually none waits, and the packet is sent at once. But
// a test can hold all packets back for some time (AnswerAfter).
void GameServer::SendInTurn(ENetPeer& connection, PacketData packet, Time now) {
  _answers.push_back({now + AnswerAfter, &connection, std::move(packet)});
  SendDueAnswers(now);
}

// A test can delay the server's packets (AnswerAfter). Sends those that have waited long enough.
void GameServer::SendDueAnswers(Time now) {
  while (!_answers.empty() && _answers.front().Due <= now) {
    SendReliable(*_answers.front().Connection, 0, _answers.front().Packet.Bytes());
    _answers.pop_front();
  }
}

// Sends bytes to a player's client. Returns false if the player is not connected.
bool GameServer::Push(const std::string& uid, const Bytes& payload, std::uint8_t channel) {
  const auto player = _players.find(uid);
  if (player == _players.end() || !player->second.Connection) return false;

  ENetPeer& connection = *player->second.Connection;
  if (channel != 0) {
    // Only tests use another channel.
    SendReliable(connection, channel, payload);
  } else if (_heldPushes) {
    _heldPushes->emplace_back(uid, payload);
  } else {
    // The bytes are wrapped in a packet, and sent after all earlier replies and pushes.
    const Time now = std::chrono::steady_clock::now();
    SendInTurn(connection, _protocol.EncodePush(payload), now);
  }
  return true;
}

// Returns whether something was sent that a client hasn't confirmed yet.
bool GameServer::IsSending() const {
  return std::ranges::any_of(std::span(_host->peers, _host->peerCount), [](const ENetPeer& peer) {
    return peer.state == ENET_PEER_STATE_CONNECTED && peer.reliableDataInTransit > 0;
  });
}

// Ends all connections, and signs their players out. The clients are told the reason.
void GameServer::Cut(std::uint32_t reason) {
  for (ENetPeer& peer : std::span(_host->peers, _host->peerCount)) {
    Forget(peer);
    enet_peer_disconnect_now(&peer, reason);
  }
}

// Behaves as if the server had been killed and started again: it knows none of its connections any more, and the
// clients only notice that by its silence.
void GameServer::Restart() {
  for (ENetPeer& peer : std::span(_host->peers, _host->peerCount)) Forget(peer);
  enet_host_destroy(_host);
  Open();
}

// Called when a connection has ended or is about to be ended. Drops what was still to be sent over it. If a player has
// signed in over it, signs them out, and raises Disconnected.
void GameServer::Forget(ENetPeer& connection) {
  std::erase_if(_answers, [&](const Answer& answer) { return answer.Connection == &connection; });

  auto* const player = static_cast<Players::value_type*>(connection.data);
  connection.data = nullptr;
  if (!player) return;
  player->second.Connection = nullptr;
  Disconnected.Raise(player->first);
}

}  // namespace LocalServer
