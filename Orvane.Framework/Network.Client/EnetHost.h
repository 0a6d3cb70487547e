#pragma once

#include <atomic>
#include <memory>
#include <thread>
#include <vector>

#include "Orvane.Framework/Network.Client/ConcurrentQueue.h"
#include "Orvane.Framework/Network.Client/Transport.h"
#include "Orvane.Framework/Time/Now.h"

struct _ENetHost;
struct _ENetPacket;
struct _ENetPeer;

namespace Framework {

class EnetPeer;

// The settings of an EnetHost. Times are in milliseconds. If a server doesn't answer, its connection is given up: after
// MinTimeout at the earliest, and after MaxTimeout at the latest.
struct EnetHostOptions {
  int MaxConnections = 3;
  int UpdateTime = 1;  // the network thread never waits longer while the connection is busy
  int MinTimeout = 100;
  int MaxTimeout = 2500;
};

// Connects the client to game servers by ENet, a library that carries packets safely over UDP. ENet runs on a network
// thread of its own. The main thread sends commands to this thread through a queue, and gets what has arrived through
// other queues.
//
// If EnetTime is set (EnetSockets.h), there is no network thread. The main thread then does the thread's work whenever
// it gives a command or asks for packets, so that a run of the game can be repeated exactly.
class EnetHost final : public IHost {
 public:
  // Creates a host that isn't running yet. Its network thread reads `now` too, so `now` must be safe to use on several
  // threads.
  EnetHost(const EnetHostOptions& options, const INow& now);
  // Stops the host, and waits until its thread has ended.
  ~EnetHost() override;

  ITransportPeer& Create() override;
  bool Start(AddressFamily family) override;
  void Stop() override;
  std::optional<HostPacket> TryGetPacket() override { return _packets.TryPop(); }

 private:
  friend class EnetPeer;

  // What the main thread tells the network thread to do. Each kind uses only some of the fields.
  struct Command {
    enum class Kind { Stop, Connect, Disconnect, DisconnectNow, Send };

    Kind What;
    EnetPeer* Peer = nullptr;
    int Attempt = 0;  // how many times the peer has been told to connect
    IpAddress Address = {};
    std::int32_t Port = 0;
    std::int32_t StartRtt = 0;  // a first guess at how long a packet and its answer take, or 0
    std::uint8_t Channel = 0;
    PacketData Data = {};
  };

  // Adds a command for the network thread, and wakes the thread. Packets that are sent while the connection is busy
  // don't wake it, because more are likely to follow. All of them are sent together, after Flush or when UpdateTime has
  // passed.
  void Queue(Command command);
  // Wakes the network thread if there are commands for it. Called once the main thread has read everything that has
  // arrived.
  void Flush();

  // What the network thread does from its start to its end. The functions that are declared below run on this thread
  // too.
  void Run();
  // Does everything that there is to do at the moment: first the commands, then the network.
  void Serve();
  void Execute(const Command& command);
  void Connect(const Command& command);
  // Tells the peers what has happened on the network.
  void TakeEvents();
  void TakeConnect(_ENetPeer& connection);
  void TakeDisconnect(_ENetPeer& connection, std::int32_t reason);
  void TakePacket(_ENetPeer& connection, std::uint8_t channel, _ENetPacket& packet);
  // True if any peer is connected, is connecting, or is waiting for its disconnect.
  bool HasPeers() const;
  // Ends a connection at once, without waiting for the server to agree.
  void Cut(_ENetPeer& connection);
  // Waits until there may be something to do.
  void Wait();
  void Sleep(bool hasPeers, bool isResting);
  // Ends the host's run: disconnects all peers, and sends the packet `last` to the main thread, which says why the host
  // has ended.
  void End(HostPacket last);

  const EnetHostOptions _options;
  const INow& _now;
  std::vector<std::unique_ptr<EnetPeer>> _peers;
  ConcurrentQueue<Command> _commands;
  ConcurrentQueue<HostPacket> _packets;
  bool _hasQueued = false;  // commands were added since the last Flush
  std::thread _thread;
  std::atomic<bool> _isRunning = false;

  // A file that the main thread writes to in order to wake the network thread.
  const int _wakeup;
  std::atomic<bool> _isAsleep = false;   // the network thread is in Wait
  std::atomic<bool> _isResting = false;  // it waits for long, because the connection is quiet: wake it for each packet

  _ENetHost* _host = nullptr;
  std::int64_t _ts = 0;     // when Serve was called last
  bool _hasToStop = false;  // Stop was called, or the last run has ended
  bool _hasFailed = false;  // ENet has failed at the last try
};

}  // namespace Framework
