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
constexpr std::size_t PeerLimit = 4096;  // ENet can't number as many connections as this

// If the server doesn't acknowledge a packet, ENet sends it again and again, after longer and longer pauses. Once a
// pause is this many times as long as the first one, ENet gives up the connection, but never before MinTimeout.
constexpr enet_uint32 TimeoutLimit = 64;

// On a bad connection, ENet may drop packets that don't have to arrive, instead of sending them. With a deceleration of
// 0, it never does that.
constexpr enet_uint32 ThrottleInterval = 100;
constexpr enet_uint32 ThrottleAcceleration = 2;
constexpr enet_uint32 ThrottleDeceleration = 0;

// How many bytes the main thread may leave unread before the connection is cut. Without this limit, a server that never
// stops sending could fill all memory. Each packet counts as PacketOverhead bytes more than it has, so that empty
// packets are limited too.
constexpr std::size_t MaxBacklog = 64 * 1024 * 1024;
constexpr std::size_t PacketOverhead = 64;

}  // namespace

// One connection of an EnetHost. The main thread uses it as an ITransportPeer: each call only adds a command for the
// network thread, or takes a packet that has arrived.
class EnetPeer final : public ITransportPeer {
 public:
  explicit EnetPeer(EnetHost& host) : _host(host) {}

  // The number of the attempt tells the packets of this connection from those of an earlier one.
  void Connect(const IpAddress& address, std::int32_t port, std::int32_t startRtt) override {
    ++_attempt;
    _host.Queue({.What = Kind::Connect,
                 .Peer = this,
                 .Attempt = _attempt,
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
      // The network thread cuts the connection if too much is left unread, so tell it what was read.
      if (const auto* received = std::get_if<ReceivedTransportPeerPacket>(&packet->Packet)) CountAsRead(*received);

      // Packets of an earlier attempt to connect are dropped, because its end would look like a failure of this one.
      const bool isOfThisAttempt = packet->Attempt == _attempt;
      if (isOfThisAttempt) return std::move(packet->Packet);
    }
    return std::nullopt;
  }

  // The functions from here on are for the network thread.

  // All packets that arrive from now on belong to this attempt to connect.
  void Begin(int attempt) {
    Connection = nullptr;
    _served = attempt;
  }
  void ReceiveConnected(std::int64_t ts, ENetPeer* connection) {
    Connection = connection;
    Push(ConnectedTransportPeerPacket{ts});
  }
  // Called when the connection has ended, or could not be made.
  void ReceiveDisconnected(std::int64_t ts, std::int32_t reason) {
    Connection = nullptr;
    Push(DisconnectedTransportPeerPacket{ts, reason});
  }
  // Returns false, and drops the packet, if the main thread has already left too many unread.
  bool ReceiveMessage(std::int64_t ts, std::uint8_t channel, PacketData data) {
    ReceivedTransportPeerPacket packet{ts, channel, std::move(data)};
    _received += SizeOf(packet);
    if (IsBacklogFull()) return false;  // this packet stays in the sum, but it is the last one: the connection is cut
    Push(std::move(packet));
    return true;
  }

  ENetPeer* Connection = nullptr;  // null unless connected

 private:
  using Kind = EnetHost::Command::Kind;
  struct Incoming {
    int Attempt;
    TransportPeerPacket Packet;
  };

  // When no packet is left, the main thread has answered all that have arrived, so its answers can be sent now.
  std::optional<Incoming> Pop() {
    std::optional<Incoming> packet = _packets.TryPop();
    if (packet) return packet;
    _host.Flush();
    return _packets.TryPop();  // without a network thread, Flush itself may have received some
  }
  void Push(TransportPeerPacket packet) { _packets.Push({_served, std::move(packet)}); }

  // Tells the network thread that the main thread has read this packet.
  void CountAsRead(const ReceivedTransportPeerPacket& packet) {
    // Only the main thread changes _read. So it needs no `+=`, which would be slower for an atomic number.
    const std::size_t readBefore = _read.load(std::memory_order_relaxed);
    _read.store(readBefore + SizeOf(packet), std::memory_order_relaxed);
  }
  // True if the main thread has left too many bytes unread.
  bool IsBacklogFull() {
    if (_received - _knownRead <= MaxBacklog) return false;
    _knownRead = _read.load(std::memory_order_relaxed);  // only when needed, for it slows down the main thread
    return _received - _knownRead > MaxBacklog;
  }
  static std::size_t SizeOf(const ReceivedTransportPeerPacket& packet) {
    return packet.Data.Bytes().size() + PacketOverhead;
  }

  EnetHost& _host;
  ConcurrentQueue<Incoming> _packets;
  int _attempt = 0;            // how many times the main thread has called Connect
  int _served = 0;             // how many of these calls the network thread has seen
  std::size_t _received = 0;   // how many bytes have arrived
  std::size_t _knownRead = 0;  // how many of them the main thread has read, when the network thread last looked
  alignas(64) std::atomic<std::size_t> _read = 0;  // how many of them the main thread has read by now
};

namespace {

// Returns null if the connection isn't in use. ENet calls each of its connections an ENetPeer.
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

// Opens a socket, and starts the network thread that sends and receives packets over it.
bool EnetHost::Start(AddressFamily family) {
  if (_isRunning) return false;
  if (_thread.joinable()) _thread.join();  // the thread of the last run may still be about to end

  // Commands that were given before the first run have waited for it. But those that came too late for the last run
  // aren't meant for this one.
  if (_hasRunBefore) {
    while (_commands.TryPop()) continue;
  }

  if (_options.MaxConnections < 1 || _options.MaxConnections >= static_cast<int>(PeerLimit)) {
    throw ArgumentRangeError("MaxConnections");
  }
  if (_wakeup < 0) throw InvalidOperationError("The system has no file left that can wake the network thread.");
  _host = CreateEnetHost(family, /*address=*/nullptr, static_cast<std::size_t>(_options.MaxConnections), Channels);
  _hasToStop = _hasFailed = false;
  _isRunning = true;
  // A program that runs client and server together, frame by frame, sets ENet's clock itself. Its main thread then does
  // what the network thread would do. EnetTime is 0 if ENet uses the system's clock.
  const bool usesThread = EnetTime == 0;
  if (usesThread) _thread = std::thread([this] { Run(); });
  return true;
}

void EnetHost::Stop() {
  Queue({.What = Command::Kind::Stop});
}

// Adds a command for the network thread, and wakes the thread if the command can't wait.
void EnetHost::Queue(Command command) {
  const bool hasThread = _thread.joinable();
  const bool isPacket = command.What == Command::Kind::Send;
  _commands.Push(std::move(command));
  _hasQueued = true;

  // While the connection is busy, a packet doesn't wake the network thread, because more packets are likely to follow,
  // and are sent together with it. But if the thread sleeps for long, it is woken.
  if (isPacket && hasThread) {
    const bool sleptLong = _sleepsLong.exchange(false);
    if (!sleptLong) return;
  }
  Flush();  // wakes the network thread or, if there is none, runs the command right here
}

// Makes the network thread run the commands that are waiting for it. If there is no such thread, the main thread runs
// them itself.
void EnetHost::Flush() {
  const bool hasThread = _thread.joinable();
  if (_isRunning && !hasThread) Serve();

  if (!_hasQueued) return;
  _hasQueued = false;
  const bool wasAsleep = _isAsleep.exchange(false);
  if (wasAsleep) eventfd_write(_wakeup, 1);  // the network thread sleeps until somebody writes to this file
}

// What the network thread does, until the host is stopped.
void EnetHost::Run() {
  Serve();              // commands may have come before this thread began
  while (_isRunning) {  // until Serve ends the host
    Wait();
    Serve();
  }
}

// Does everything that the network thread has to do at the moment.
void EnetHost::Serve() {
  try {
    _serveTime = ToInteger(_now.Get());
    while (const std::optional<Command> command = _commands.TryPop()) Execute(*command);
    if (_hasToStop) return End(StoppedHostPacket());
    if (!HasPeers()) return;

    // Sends and receives packets. If this fails several times in a row, the main thread hears of it only once.
    const bool hadFailed = _hasFailed;
    _hasFailed = enet_host_service(_host, /*event=*/nullptr, /*timeout=*/0) < 0;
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

  // Without a connection, there is nothing to end, and nobody to whom a packet could be sent.
  ENetPeer* const connection = command.Peer->Connection;
  if (!connection) return;
  if (command.What == Kind::Disconnect) {
    enet_peer_disconnect(connection, 0);
  } else if (command.What == Kind::DisconnectNow) {
    Cut(*connection);
  } else {
    SendReliable(*connection, command.Channel, command.Data.Bytes());
  }
}

// Begins to connect a peer to a server. ENet reports later whether that has worked.
void EnetHost::Connect(const Command& command) {
  // The peer may still have an earlier connection, which ends now.
  for (ENetPeer& peer : PeersOf(*_host)) {
    if (OwnerOf(peer) != command.Peer) continue;
    peer.data = nullptr;
    enet_peer_disconnect_now(&peer, 0);
  }
  command.Peer->Begin(command.Attempt);

  const ENetAddress address = ToEnetAddress(command.Address, static_cast<enet_uint16>(command.Port));
  ENetPeer* const peer = enet_host_connect(_host, &address, Channels, 0);
  if (!peer) throw InvalidOperationError("Host connect call failed.");
  enet_peer_timeout(peer, TimeoutLimit, static_cast<enet_uint32>(_options.MinTimeout),
                    static_cast<enet_uint32>(_options.MaxTimeout));
  const bool hasGuess = command.StartRtt != 0;  // at how long a packet and its answer take
  if (hasGuess) {
    const auto roundTripTime = static_cast<enet_uint32>(command.StartRtt);
    peer->roundTripTime = peer->lastRoundTripTime = peer->lowestRoundTripTime = roundTripTime;
  }
  peer->data = command.Peer;  // by this, OwnerOf finds the peer
}

// Tells the peers everything that has happened to their connections since the last call.
void EnetHost::TakeEvents() {
  ENetEvent event;
  while (enet_host_check_events(_host, &event) > 0) {
    switch (event.type) {
      case ENET_EVENT_TYPE_CONNECT:
        TakeConnect(*event.peer);
        break;
      case ENET_EVENT_TYPE_DISCONNECT:
        TakeDisconnect(*event.peer, static_cast<std::int32_t>(event.data));
        break;
      case ENET_EVENT_TYPE_RECEIVE:
        TakePacket(*event.peer, event.channelID, *event.packet);
        break;
      case ENET_EVENT_TYPE_NONE:
        break;
    }
  }
}

void EnetHost::TakeConnect(ENetPeer& connection) {
  // Connecting takes long over a slow line. Without this, ENet would add that time to the first packet's wait for an
  // answer, and give up the connection.
  connection.earliestTimeout = 0;
  enet_peer_throttle_configure(&connection, ThrottleInterval, ThrottleAcceleration, ThrottleDeceleration);
  if (EnetPeer* const owner = OwnerOf(connection)) {
    owner->ReceiveConnected(_serveTime, &connection);
  } else {
    enet_peer_disconnect_now(&connection, 0);  // nobody has asked for it
  }
}

// Called when a connection has ended, or could not be made.
void EnetHost::TakeDisconnect(ENetPeer& connection, std::int32_t reason) {
  EnetPeer* const owner = OwnerOf(connection);
  connection.data = nullptr;
  if (owner) owner->ReceiveDisconnected(_serveTime, reason);
}

// Gives a packet from the server to the EnetPeer that owns the connection, where the main thread reads it. If too many
// lie there unread, the connection is cut.
void EnetHost::TakePacket(ENetPeer& connection, std::uint8_t channel, ENetPacket& packet) {
  EnetPeer* const owner = OwnerOf(connection);
  const std::span<const std::uint8_t> bytes(packet.data, packet.dataLength);
  // The packet counts as received at _serveTime, when this thread last looked for packets.
  const bool isFlooded = owner && !owner->ReceiveMessage(_serveTime, channel, PacketData(bytes));
  enet_packet_destroy(&packet);
  if (isFlooded) Cut(connection);
}

// Ends a connection at once, without waiting for the server to agree.
void EnetHost::Cut(ENetPeer& connection) {
  EnetPeer* const owner = OwnerOf(connection);
  connection.data = nullptr;
  enet_peer_disconnect_now(&connection, 0);
  owner->ReceiveDisconnected(_serveTime, TimeoutReason);
}

// True if any peer is connected, connecting or disconnecting.
bool EnetHost::HasPeers() const {
  for (const ENetPeer& peer : PeersOf(*_host)) {
    if (OwnerOf(peer)) return true;
  }
  return false;
}

// Lets the network thread sleep until there may be something to do.
void EnetHost::Wait() {
  const bool hasPeers = HasPeers();
  const bool sleepsLong = !_hasFailed && IsQuiet(*_host);  // no packet is on its way, so it is enough to look rarely

  // The main thread may add a command just when this thread falls asleep. The command must not be overlooked. So this
  // thread first sets _isAsleep, and then looks for commands. The main thread first adds the command, and then looks at
  // _isAsleep. In this way, either this thread sees the command, or the main thread sees that it has to wake this
  // thread. `exchange` makes sure that the processor keeps this order, which a plain store doesn't.
  _sleepsLong.exchange(sleepsLong);  // tells Queue to wake this thread even for a packet
  _isAsleep.exchange(true);
  if (_commands.IsEmpty()) Sleep(hasPeers, sleepsLong);
  _isAsleep.exchange(false);
}

// Sleeps until the main thread wakes this one, something arrives from the network, or it is time to look again.
void EnetHost::Sleep(bool hasPeers, bool sleepsLong) {
  // While nothing is connected, this thread only waits for a command of the main thread, which wakes it.
  constexpr int forever = -1;
  int milliseconds = forever;
  if (hasPeers) milliseconds = sleepsLong ? QuietTime : _options.UpdateTime;

  // After a failure, the socket may always look as if something had arrived, and the thread would never sleep. So the
  // socket isn't watched until it works again.
  constexpr int noFile = -1;
  const bool listens = hasPeers && !_hasFailed;
  pollfd sources[] = {{_wakeup, POLLIN, 0}, {listens ? _host->socket : noFile, POLLIN, 0}};
  poll(sources, std::size(sources), milliseconds);

  const bool wasWoken = sources[0].revents != 0;
  if (wasWoken) {
    eventfd_t count;
    eventfd_read(_wakeup, &count);  // resets the file, so that it can wake this thread again
  }
}

// Ends the network thread's work. `last` tells the main thread why.
void EnetHost::End(HostPacket last) {
  for (const ENetPeer& peer : PeersOf(*_host)) {
    if (EnetPeer* const owner = OwnerOf(peer)) owner->ReceiveDisconnected(_serveTime, HostStoppedReason);
  }
  enet_host_destroy(_host);
  _host = nullptr;
  _packets.Push(std::move(last));
  _hasRunBefore = true;  // the next Start drops the commands that still come for this run
  _isRunning = false;
}

}  // namespace Framework
