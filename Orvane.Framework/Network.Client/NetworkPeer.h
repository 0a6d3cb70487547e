#pragma once

#include <deque>
#include <optional>
#include <set>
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

// Something that the server has sent without being asked, on channel 0. It arrives in order with the answers to
// requests.
struct ReceivedNetworkPeerPacket {
  std::int64_t Ts;
  Framework::Bytes Bytes;
};
// The same on channel 1. It may arrive earlier than an answer that was sent before it.
struct UnreliableReceivedNetworkPeerPacket {
  std::int64_t Ts;
  Framework::Bytes Bytes;
};
// Transport.h lists the reasons.
struct DisconnectedNetworkPeerPacket {
  std::int64_t Ts;
  std::int32_t Reason;
};
using NetworkPeerPacket =
    std::variant<ReceivedNetworkPeerPacket, UnreliableReceivedNetworkPeerPacket, DisconnectedNetworkPeerPacket>;

// Right is what the server answers if it accepts the request, and Left if it refuses. If there is no answer, Left is
// the text "timeout" or "disconnect".
using Reply = IEither<IValue, IValue>;

// Sends requests to the game server, and finds out which answer belongs to which request: each request has a number,
// and the server repeats it. The same object serves one connection after another.
class NetworkPeer {
 public:
  // A request fails if it isn't answered within `timeout` milliseconds. If its answer comes after that, later requests
  // get more time. Without that, a large answer could never arrive over a slow connection.
  NetworkPeer(ITransportPeer& transport, const INow& now, std::int32_t timeout)
      : _transport(transport), _now(now), _timeout(timeout) {}

  // If this fails, the result is a Left with the reason, such as TimeoutReason. `startRtt` is a first guess at how long
  // a packet and its answer take, or 0.
  Awaiter<IEither<std::int32_t, Unit>> Connect(const IpAddress& address, std::int32_t port, std::int32_t startRtt);
  void Disconnect() { _transport.Disconnect(); }
  void DisconnectNow() { _transport.DisconnectNow(); }
  // `destination` and `peer` are both the player's id, and `token` comes from the account service.
  Awaiter<Reply> Authorize(std::string_view destination, std::string_view peer, std::string_view token);
  Awaiter<Reply> Request(std::span<const std::uint8_t> bytes);
  // Handles the packets that have arrived. Whoever waits for an answer resumes in here. A packet that the server has
  // sent without being asked is returned. Call Update in every frame until it returns nothing: the last call also ends
  // the requests that have waited too long.
  std::optional<NetworkPeerPacket> Update();
  // Ends all waits for the server, as if the connection had ended. Call this before the host is destroyed.
  void Dispose();

 private:
  struct SentRequest {
    std::int64_t Deadline;
    std::optional<Deferred<Reply>> Promise;  // nothing once the request has ended
  };

  template <class Encode>
  Awaiter<Reply> Send(Encode encode);
  // These return a packet only if the caller of Update has to handle it.
  std::optional<NetworkPeerPacket> Handle(const ConnectedTransportPeerPacket& packet);
  std::optional<NetworkPeerPacket> Handle(const DisconnectedTransportPeerPacket& packet);
  std::optional<NetworkPeerPacket> Handle(const ReceivedTransportPeerPacket& packet);
  void HandleReply(std::int32_t id, std::span<const std::uint8_t> body, bool isAccepted);
  void CompleteConnect(IEither<std::int32_t, Unit> result);
  void FailRequests();
  void CheckDeadlines();
  void FailFirst(std::string_view error);
  // The number of the oldest request in _pending.
  std::int32_t FirstId() const { return _nextId - static_cast<std::int32_t>(_pending.size()); }

  ITransportPeer& _transport;
  const INow& _now;
  std::int32_t _timeout;
  NetworkProtocol _protocol;
  std::optional<Deferred<IEither<std::int32_t, Unit>>> _connect;
  // The requests that wait for an answer, the oldest first. An answered request stays until all before it are answered
  // too, so that the number of a request tells its position. The timeout never becomes shorter, so the oldest request
  // is also the first to fail.
  std::deque<SentRequest> _pending;
  std::int32_t _nextId = 0;          // the number of the next request
  std::set<std::int32_t> _timedOut;  // the numbers of requests whose answer may still come on this connection
};

}  // namespace Framework
