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

// Times are in milliseconds. If a server doesn't answer, the connection is given up after MinTimeout at the earliest,
// and after MaxTimeout at the latest.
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
  // The network thread reads `now` too, so `now` must be safe to use on several threads.
  EnetHost(const EnetHostOptions& options, const INow& now);
  ~EnetHost() override;  // waits until the network thread has ended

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

  void Queue(Command command);
  void Flush();

  // The functions from here on run on the network thread.
  void Run();
  void Serve();
  void Execute(const Command& command);
  void Connect(const Command& command);
  void TakeEvents();
  void TakeConnect(_ENetPeer& connection);
  void TakeDisconnect(_ENetPeer& connection, std::int32_t reason);
  void TakePacket(_ENetPeer& connection, std::uint8_t channel, _ENetPacket& packet);
  bool HasPeers() const;
  void Cut(_ENetPeer& connection);
  void Wait();
  void Sleep(bool hasPeers, bool sleepsLong);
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
  std::atomic<bool> _isAsleep = false;    // the network thread is in Wait
  std::atomic<bool> _sleepsLong = false;  // it waits for long, because the connection is quiet: wake it for each packet

  _ENetHost* _host = nullptr;
  std::int64_t _serveTime = 0;  // when Serve was called last
  bool _hasToStop = false;      // Stop was called
  bool _hasRunBefore = false;   // in an earlier run, which has ended
  bool _hasFailed = false;      // ENet has failed at the last try
};

}  // namespace Framework
