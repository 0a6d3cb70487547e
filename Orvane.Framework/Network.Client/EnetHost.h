#pragma once

#include <atomic>
#include <memory>
#include <thread>
#include <vector>

#include "Orvane.Framework/Network.Client/ConcurrentQueue.h"
#include "Orvane.Framework/Network.Client/Transport.h"
#include "Orvane.Framework/Time/Now.h"

struct _ENetHost;
struct _ENetPeer;

namespace Framework {

class EnetPeer;

struct EnetHostOptions {
  int MaxConnections = 3;
  int UpdateTime = 1;
  int MinTimeout = 100;
  int MaxTimeout = 2500;
};

// A client's ENet host and the thread that serves it. Only the queues pass between the two threads. Where the line's
// time is set (EnetSockets.h), there is no thread: the host is served whenever packets are asked for, so that a run
// repeats.
class EnetHost final : public IHost {
 public:
  // The network thread reads the clock too.
  EnetHost(const EnetHostOptions& options, const INow& now);
  // Stops, and waits for the thread.
  ~EnetHost() override;

  ITransportPeer& Create() override;
  bool Start(AddressFamily family) override;
  void Stop() override;
  std::optional<HostPacket> TryGetPacket() override { return _packets.TryPop(); }

 private:
  friend class EnetPeer;

  struct Command {
    enum class Kind { Stop, Connect, Disconnect, DisconnectNow, Send };

    Kind What;
    EnetPeer* Peer = nullptr;
    int Attempt = 0;
    IpAddress Address = {};
    std::int32_t Port = 0;
    std::int32_t StartRtt = 0;
    std::uint8_t Channel = 0;
    PacketData Data = {};
  };

  // What is sent over a busy line may wait for more of its kind: until the main thread has read all that came, or
  // UpdateTime has passed.
  void Queue(Command command);
  void Flush();

  // On the network thread, where there is one:
  void Serve();
  void Execute(const Command& command);
  void Connect(const Command& command);
  void TakeEvents();
  bool HasPeers() const;
  void Cut(_ENetPeer& connection);
  // Until there may be something to do.
  void Wait();
  void End(HostPacket last);

  const EnetHostOptions _options;
  const INow& _now;
  std::vector<std::unique_ptr<EnetPeer>> _peers;
  ConcurrentQueue<Command> _commands;
  ConcurrentQueue<HostPacket> _packets;
  bool _hasQueued = false;
  std::thread _thread;
  std::atomic<bool> _isRunning = false;

  // Ends the thread's wait when a command comes.
  const int _wakeup;
  std::atomic<bool> _isAsleep = false;
  std::atomic<bool> _isResting = false;  // a long wait, which also ends when something is sent

  _ENetHost* _host = nullptr;
  std::int64_t _ts = 0;
  bool _hasToStop = false;
  bool _hasFailed = false;
};

}  // namespace Framework
