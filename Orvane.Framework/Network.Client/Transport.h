#pragma once

#include <cstdint>
#include <exception>
#include <optional>
#include <variant>

#include "Orvane.Framework/Network.Client/IpAddress.h"
#include "Orvane.Framework/Network.Client/PacketData.h"

// How packets get from the client to the game server and back. A host does that in the background. The main thread
// calls the functions below, which return at once. Their results come later as packets, which the main thread takes
// with TryGetPacket. All times are milliseconds.
namespace Framework {

// The reason why a connection ended is one of these, or the number that the server gave when it disconnected.
inline constexpr std::int32_t TimeoutReason = 0;       // the server didn't answer, or the client itself disconnected
inline constexpr std::int32_t HostStoppedReason = -1;  // the client's own host was stopped, or has failed

struct ConnectedTransportPeerPacket {
  std::int64_t Ts;
};
// Comes also if a connection could not be made.
struct DisconnectedTransportPeerPacket {
  std::int64_t Ts;
  std::int32_t Reason;
};
struct ReceivedTransportPeerPacket {
  std::int64_t Ts;
  std::uint8_t Channel;
  PacketData Data;
};
using TransportPeerPacket =
    std::variant<ConnectedTransportPeerPacket, DisconnectedTransportPeerPacket, ReceivedTransportPeerPacket>;

// After a disconnect, a peer can connect again. What is sent while there is no connection is lost. Once Connect is
// called, no more packets of the previous connection arrive.
class ITransportPeer {
 public:
  virtual ~ITransportPeer() = default;

  // `startRtt` is a first guess at how long a packet and its answer take, or 0.
  virtual void Connect(const IpAddress& address, std::int32_t port, std::int32_t startRtt) = 0;
  // The connection ends once the server has agreed.
  virtual void Disconnect() = 0;
  virtual void DisconnectNow() = 0;
  virtual void Send(std::uint8_t channel, PacketData data) = 0;
  virtual std::optional<TransportPeerPacket> TryGetPacket() = 0;
};

// The host has ended, because Stop was called.
struct StoppedHostPacket {};
// The network has failed. The host goes on and tries again.
struct ErrorHostPacket {};
// The host has ended because of this error.
struct ExceptionHostPacket {
  std::exception_ptr Exception;
};
using HostPacket = std::variant<StoppedHostPacket, ErrorHostPacket, ExceptionHostPacket>;

// Sends and receives the packets of all its connections.
class IHost {
 public:
  virtual ~IHost() = default;

  // The new connection exists as long as the host.
  virtual ITransportPeer& Create() = 0;
  // The host can also connect to addresses of the other family if the system knows both. Returns false if the host is
  // already running, and throws an error if the system refuses.
  virtual bool Start(AddressFamily family) = 0;
  virtual void Stop() = 0;
  virtual std::optional<HostPacket> TryGetPacket() = 0;
};

}  // namespace Framework
