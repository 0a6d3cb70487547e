#include "Orvane.Framework/Network.Client/EnetHost.h"

#include <poll.h>
#include <sys/eventfd.h>

#include <span>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Network.Client/EnetSockets.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace Framework {
namespace {

constexpr std::size_t Channels = 2;
constexpr std::size_t PeerLimit = 4096;
constexpr enet_uint32 TimeoutLimit = 64;
constexpr enet_uint32 ThrottleInterval = 100;
constexpr enet_uint32 ThrottleAcceleration = 2;
constexpr enet_uint32 ThrottleDeceleration = 0;

// What the main thread may leave unread before the connection is cut.
constexpr std::size_t MaxBacklog = 64 * 1024 * 1024;
constexpr std::size_t PacketOverhead = 64;

}  // namespace

class EnetPeer final : public ITransportPeer {
 public:
  explicit EnetPeer(EnetHost& host) : _host(host) {}

  void Connect(const IpAddress& address, std::int32_t port, std::int32_t startRtt) override {
    _host.Queue({.What = Kind::Connect,
                 .Peer = this,
                 .Attempt = ++_attempt,
                 .Address = address,
                 .Port = port,
                 .StartRtt = startRtt});
  }
  void Disconnect() override { _host.Queue({.What = Kind::Disconnect, .Peer = this}); }
  void DisconnectNow() override { _host.Queue({.What = Kind::DisconnectNow, .Peer = this}); }
  void Send(std::uint8_t channel, PacketData data) override {
    _host.Queue({.What = Kind::Send, .Peer = this, .Channel = channel, .Data = std::move(data)});
  }
  std::optional<TransportPeerPacket> TryGetPacket() override {
    while (std::optional<Incoming> packet = Pop()) {
      if (const auto* received = std::get_if<ReceivedTransportPeerPacket>(&packet->Packet)) {
        _read.store(_read.load(std::memory_order_relaxed) + SizeOf(*received), std::memory_order_relaxed);
      }
      // The end of the connection before would be taken for a failure of the one that is asked for.
      if (packet->Attempt == _attempt) return std::move(packet->Packet);
    }
    return std::nullopt;
  }

  // On the network thread:
  void Begin(int attempt) {
    Connection = nullptr;
    _served = attempt;
  }
  void ReceiveConnected(std::int64_t ts, ENetPeer* connection) {
    Connection = connection;
    Push(ConnectedTransportPeerPacket{ts});
  }
  void ReceiveDisconnected(std::int64_t ts, std::int32_t reason) {
    Connection = nullptr;
    Push(DisconnectedTransportPeerPacket{ts, reason});
  }
  // False when the main thread has left too much unread.
  bool ReceiveMessage(std::int64_t ts, std::uint8_t channel, PacketData data) {
    ReceivedTransportPeerPacket packet{ts, channel, std::move(data)};
    _received += SizeOf(packet);
    if (_received - _knownRead > MaxBacklog) _knownRead = _read.load(std::memory_order_relaxed);
    if (_received - _knownRead > MaxBacklog) return false;
    Push(std::move(packet));
    return true;
  }

  ENetPeer* Connection = nullptr;  // set while connected

 private:
  using Kind = EnetHost::Command::Kind;
  struct Incoming {
    int Attempt;
    TransportPeerPacket Packet;
  };

  std::optional<Incoming> Pop() {
    std::optional<Incoming> packet = _packets.TryPop();
    if (packet) return packet;
    _host.Flush();
    return _packets.TryPop();
  }
  void Push(TransportPeerPacket packet) { _packets.Push({_served, std::move(packet)}); }

  static std::size_t SizeOf(const ReceivedTransportPeerPacket& packet) {
    return packet.Data.Bytes().size() + PacketOverhead;
  }

  EnetHost& _host;
  ConcurrentQueue<Incoming> _packets;
  // The last attempt to connect that the main thread has asked for, and that the network thread knows of.
  int _attempt = 0;
  int _served = 0;
  // How much was received and how much of it the main thread has read, as far as the network thread knows.
  std::size_t _received = 0;
  std::size_t _knownRead = 0;
  alignas(64) std::atomic<std::size_t> _read = 0;
};

namespace {

// A native peer that belongs to one of ours carries it from the attempt to connect to the disconnect.
EnetPeer* OwnerOf(const ENetPeer& peer) {
  return static_cast<EnetPeer*>(peer.data);
}
std::span<ENetPeer> PeersOf(const ENetHost& host) {
  return {host.peers, host.peerCount};
}

}  // namespace

EnetHost::EnetHost(const EnetHostOptions& options, const INow& now)
    : _options(options), _now(now), _wakeup(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {}

EnetHost::~EnetHost() {
  if (_isRunning) Stop();
  if (_thread.joinable()) _thread.join();
  close(_wakeup);
}

ITransportPeer& EnetHost::Create() {
  return *_peers.emplace_back(std::make_unique<EnetPeer>(*this));
}

bool EnetHost::Start(AddressFamily family) {
  if (_isRunning) return false;
  if (_thread.joinable()) _thread.join();
  if (_hasToStop) {
    while (_commands.TryPop()) continue;  // was for the run that has ended
  }
  if (_options.MaxConnections < 1 || _options.MaxConnections >= static_cast<int>(PeerLimit)) {
    throw ArgumentRangeError("MaxConnections");
  }
  _host = CreateEnetHost(family, nullptr, static_cast<std::size_t>(_options.MaxConnections), Channels);
  _hasToStop = _hasFailed = false;
  _isRunning = true;
  if (LineTime == 0) {
    _thread = std::thread([this] {
      for (Serve(); _isRunning; Serve()) Wait();
    });
  }
  return true;
}

void EnetHost::Stop() {
  Queue({.What = Command::Kind::Stop});
}

void EnetHost::Queue(Command command) {
  const bool mayWait = command.What == Command::Kind::Send && _thread.joinable();
  _commands.Push(std::move(command));
  _hasQueued = true;
  if (!mayWait || _isResting.exchange(false)) Flush();
}

void EnetHost::Flush() {
  if (_isRunning && !_thread.joinable()) Serve();
  if (std::exchange(_hasQueued, false) && _isAsleep.exchange(false)) eventfd_write(_wakeup, 1);
}

void EnetHost::Serve() {
  try {
    _ts = ToInteger(_now.Get());
    while (const std::optional<Command> command = _commands.TryPop()) Execute(*command);
    if (_hasToStop) return End(StoppedHostPacket());
    if (!HasPeers()) return;
    const bool hadFailed = std::exchange(_hasFailed, enet_host_service(_host, nullptr, 0) < 0);
    if (_hasFailed && !hadFailed) _packets.Push(ErrorHostPacket());
    if (!_hasFailed) TakeEvents();
  } catch (...) {
    End(ExceptionHostPacket{std::current_exception()});
  }
}

void EnetHost::Execute(const Command& command) {
  using Kind = Command::Kind;
  if (command.What == Kind::Stop) {
    _hasToStop = true;
    return;
  }
  if (command.What == Kind::Connect) {
    Connect(command);
    return;
  }
  ENetPeer* connection = command.Peer->Connection;
  if (!connection) return;
  if (command.What == Kind::Disconnect) {
    enet_peer_disconnect(connection, 0);
  } else if (command.What == Kind::DisconnectNow) {
    Cut(*connection);
  } else {
    SendReliable(*connection, command.Channel, command.Data.Bytes());
  }
}

void EnetHost::Connect(const Command& command) {
  // An earlier attempt or a disconnect may still be under way. The new connection takes its place.
  for (ENetPeer& peer : PeersOf(*_host)) {
    if (OwnerOf(peer) != command.Peer) continue;
    peer.data = nullptr;
    enet_peer_disconnect_now(&peer, 0);
  }
  command.Peer->Begin(command.Attempt);

  const ENetAddress address = ToEnetAddress(command.Address, static_cast<enet_uint16>(command.Port));
  ENetPeer* peer = enet_host_connect(_host, &address, Channels, 0);
  if (!peer) throw InvalidOperationError("Host connect call failed.");
  enet_peer_timeout(peer, TimeoutLimit, static_cast<enet_uint32>(_options.MinTimeout),
                    static_cast<enet_uint32>(_options.MaxTimeout));
  if (command.StartRtt != 0) {
    peer->roundTripTime = peer->lastRoundTripTime = peer->lowestRoundTripTime =
        static_cast<enet_uint32>(command.StartRtt);
  }
  peer->data = command.Peer;
}

void EnetHost::TakeEvents() {
  ENetEvent event;
  while (enet_host_check_events(_host, &event) > 0) {
    EnetPeer* owner = OwnerOf(*event.peer);
    if (event.type == ENET_EVENT_TYPE_CONNECT) {
      enet_peer_throttle_configure(event.peer, ThrottleInterval, ThrottleAcceleration, ThrottleDeceleration);
      if (owner) {
        owner->ReceiveConnected(_ts, event.peer);
      } else {
        enet_peer_disconnect_now(event.peer, 0);
      }
    } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
      event.peer->data = nullptr;
      if (owner) owner->ReceiveDisconnected(_ts, static_cast<std::int32_t>(event.data));
    } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
      const std::span<const std::uint8_t> bytes(event.packet->data, event.packet->dataLength);
      const bool isFlooded = owner && !owner->ReceiveMessage(_ts, event.channelID, PacketData(bytes));
      enet_packet_destroy(event.packet);
      if (isFlooded) Cut(*event.peer);
    }
  }
}

void EnetHost::Cut(ENetPeer& connection) {
  EnetPeer* owner = OwnerOf(connection);
  connection.data = nullptr;
  enet_peer_disconnect_now(&connection, 0);
  owner->ReceiveDisconnected(_ts, TimeoutReason);
}

bool EnetHost::HasPeers() const {
  for (const ENetPeer& peer : PeersOf(*_host)) {
    if (OwnerOf(peer)) return true;
  }
  return false;
}

void EnetHost::Wait() {
  const bool hasPeers = HasPeers();
  const bool isResting = !_hasFailed && IsQuiet(*_host);
  _isResting.exchange(isResting);
  _isAsleep.exchange(true);
  if (_commands.IsEmpty()) {
    pollfd sources[] = {{_wakeup, POLLIN, 0}, {hasPeers && !_hasFailed ? _host->socket : -1, POLLIN, 0}};
    poll(sources, 2, !hasPeers ? -1 : isResting ? QuietTime : _options.UpdateTime);
    eventfd_t count;
    if (sources[0].revents != 0) eventfd_read(_wakeup, &count);
  }
  _isAsleep.exchange(false);
}

void EnetHost::End(HostPacket last) {
  for (const ENetPeer& peer : PeersOf(*_host)) {
    if (EnetPeer* owner = OwnerOf(peer)) owner->ReceiveDisconnected(_ts, HostStoppedReason);
  }
  enet_host_destroy(_host);
  _host = nullptr;
  _packets.Push(std::move(last));
  _hasToStop = true;
  _isRunning = false;
}

}  // namespace Framework
