#pragma once

#include <cstdint>
#include <exception>
#include <optional>
#include <variant>

#include "Orvane.Framework/Network.Client/IpAddress.h"
#include "Orvane.Framework/Network.Client/PacketData.h"

// The road for packets between client and game server. A host works on a thread of its own; these operations belong to
// the main thread, return at once, and what came of them arrives as packets. Times are milliseconds.
namespace Framework {

// Why a connection ended: what the other side gave as its reason, or one of these.
inline constexpr std::int32_t TimeoutReason = 0;
inline constexpr std::int32_t HostStoppedReason = -1;

struct ConnectedTransportPeerPacket {
  std::int64_t Ts;
};
// A connection ended, or an attempt to connect failed.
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

// One connection to a server, used again after each disconnect. What is sent or disconnected while there is no
// connection is dropped. Once the next connection is asked for, nothing more is heard of the one before.
class ITransportPeer {
 public:
  virtual ~ITransportPeer() = default;

  // startRtt is a first guess at the round trip's time, 0 for none.
  virtual void Connect(const IpAddress& address, std::int32_t port, std::int32_t startRtt) = 0;
  virtual void Disconnect() = 0;
  virtual void DisconnectNow() = 0;
  virtual void Send(std::uint8_t channel, PacketData data) = 0;
  virtual std::optional<TransportPeerPacket> TryGetPacket() = 0;
};

struct StoppedHostPacket {};
struct ErrorHostPacket {};
// An error ended the host.
struct ExceptionHostPacket {
  std::exception_ptr Exception;
};
using HostPacket = std::variant<StoppedHostPacket, ErrorHostPacket, ExceptionHostPacket>;

class IHost {
 public:
  virtual ~IHost() = default;

  // The peer lives as long as the host.
  virtual ITransportPeer& Create() = 0;
  // Connects to addresses of the family, and of the other where the system can. False when the host runs already;
  // throws when the system refuses.
  virtual bool Start(AddressFamily family) = 0;
  virtual void Stop() = 0;
  virtual std::optional<HostPacket> TryGetPacket() = 0;
};

}  // namespace Framework
