#pragma once

#include <deque>
#include <optional>
#include <span>
#include <string_view>
#include <variant>

#include "Orvane.Framework/Network.Client/NetworkProtocol.h"
#include "Orvane.Framework/Network.Client/Transport.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Framework/Results/Unit.h"
#include "Orvane.Framework/Time/Now.h"
#include "Orvane.Framework/Values/Value.h"

namespace Framework {

// Pushed by the server on the ordered channel 0, and on channel 1.
struct ReceivedNetworkPeerPacket {
  std::int64_t Ts;
  Framework::Bytes Bytes;
};
struct UnreliableReceivedNetworkPeerPacket {
  std::int64_t Ts;
  Framework::Bytes Bytes;
};
// An established connection ended.
struct DisconnectedNetworkPeerPacket {
  std::int64_t Ts;
  std::int32_t Reason;
};
using NetworkPeerPacket =
    std::variant<ReceivedNetworkPeerPacket, UnreliableReceivedNetworkPeerPacket, DisconnectedNetworkPeerPacket>;

// What the server answered: Right when it accepted. Left is its refusal, or the text "timeout" or "disconnect" for a
// request that got no answer.
using Reply = IEither<IValue, IValue>;

// Numbers its requests and matches the server's answers to them. Used again for one connection after another.
class NetworkPeer {
 public:
  // A request without an answer ends after the timeout, in milliseconds. A line on which an answer comes later than
  // that gets more time, or a large one could never be had over it.
  NetworkPeer(ITransportPeer& transport, const INow& now, std::int32_t timeout)
      : _transport(transport), _now(now), _timeout(timeout) {}

  // Left is the reason why it failed.
  Awaiter<IEither<std::int32_t, Unit>> Connect(const IpAddress& address, std::int32_t port, std::int32_t startRtt);
  void Disconnect() { _transport.Disconnect(); }
  void DisconnectNow() { _transport.DisconnectNow(); }
  Awaiter<Reply> Authorize(std::string_view destination, std::string_view peer, std::string_view token);
  Awaiter<Reply> Request(std::span<const std::uint8_t> bytes);
  // Does one frame's work when it is called until it returns nothing. Those who wait for a reply resume in here.
  std::optional<NetworkPeerPacket> Update();
  // For a peer whose host goes: ends everything that still waits, as a disconnect does.
  void Dispose();

 private:
  struct Pending {
    std::int64_t Deadline;
    std::optional<Deferred<Reply>> Promise;  // nothing once it has ended
  };

  template <class Encode>
  Awaiter<Reply> Send(Encode encode);
  std::optional<NetworkPeerPacket> Handle(const ConnectedTransportPeerPacket& packet);
  std::optional<NetworkPeerPacket> Handle(const DisconnectedTransportPeerPacket& packet);
  std::optional<NetworkPeerPacket> Handle(const ReceivedTransportPeerPacket& packet);
  void HandleReply(std::int32_t id, std::span<const std::uint8_t> body, bool isAccepted);
  void CompleteConnect(IEither<std::int32_t, Unit> result);
  void FailAll();
  void CheckDeadlines();
  void FailFirst(std::string_view error);
  std::int32_t FirstId() const { return _nextId - static_cast<std::int32_t>(_pending.size()); }

  ITransportPeer& _transport;
  const INow& _now;
  std::int32_t _timeout;
  NetworkProtocol _protocol;
  std::optional<Deferred<IEither<std::int32_t, Unit>>> _connect;
  // The requests up to _nextId in the order of sending, which is that of their deadlines.
  std::deque<Pending> _pending;
  std::int32_t _nextId = 0;
};

}  // namespace Framework
