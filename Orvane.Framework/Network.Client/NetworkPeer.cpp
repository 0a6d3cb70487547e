#include "Orvane.Framework/Network.Client/NetworkPeer.h"

#include <algorithm>
#include <utility>

#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace Framework {
namespace {

constexpr std::uint8_t OrderedChannel = 0;  // for requests, their answers, and what the server sends by itself
constexpr std::uint8_t PushChannel = 1;     // only for what the server sends by itself
constexpr std::int32_t LongestTimeout = 24'000;

Reply ReadReply(std::span<const std::uint8_t> body, bool isAccepted) {
  IValue value;
  try {
    value = MessagePackDecoder::Decode(body);
  } catch (const Error&) {
    return Left(StringValue("invalid_reply"));
  }
  if (isAccepted) return Right(std::move(value));
  return Left(std::move(value));
}

}  // namespace

Awaiter<IEither<std::int32_t, Unit>> NetworkPeer::Connect(const IpAddress& address, std::int32_t port,
                                                          std::int32_t startRtt) {
  _connect.emplace();
  _timedOut.clear();  // nothing arrives any more from the connection before this one
  _transport.Connect(address, port, startRtt);
  return _connect->GetAwaiter();
}

template <class Encode>
Awaiter<Reply> NetworkPeer::Send(Encode encode) {
  // If `encode` throws an error, the request is never sent. But its number is used up, and _pending must have an entry
  // for each number. So the entry is added first, still without a promise, like that of a request that has ended.
  SentRequest& request = _pending.emplace_back(ToInteger(_now.Get()) + _timeout, std::nullopt);
  const std::int32_t id = _nextId++;
  PacketData packet = encode(id);

  Awaiter<Reply> reply = request.Promise.emplace().GetAwaiter();
  _transport.Send(OrderedChannel, std::move(packet));
  return reply;
}

Awaiter<Reply> NetworkPeer::Authorize(std::string_view destination, std::string_view peer, std::string_view token) {
  return Send([&](std::int32_t id) { return _protocol.EncodeAuthorize(id, destination, peer, token); });
}

Awaiter<Reply> NetworkPeer::Request(std::span<const std::uint8_t> bytes) {
  return Send([&](std::int32_t id) { return _protocol.EncodeRequest(id, bytes); });
}

std::optional<NetworkPeerPacket> NetworkPeer::Update() {
  while (std::optional<TransportPeerPacket> packet = _transport.TryGetPacket()) {
    // Most packets are answers. These go to whoever has asked, so nothing is left for the caller.
    std::optional<NetworkPeerPacket> forCaller = std::visit([this](const auto& kind) { return Handle(kind); }, *packet);
    if (forCaller) return forCaller;
  }
  CheckDeadlines();  // only now, since the answers that have just arrived are still in time
  return std::nullopt;
}

void NetworkPeer::Dispose() {
  CompleteConnect(Left(HostStoppedReason));
  FailRequests();
}

std::optional<NetworkPeerPacket> NetworkPeer::Handle(const ConnectedTransportPeerPacket&) {
  CompleteConnect(Right(Unit()));
  return std::nullopt;
}

// The caller of Connect gets the reason if the connection could not be made, and the caller of Update if it has ended.
std::optional<NetworkPeerPacket> NetworkPeer::Handle(const DisconnectedTransportPeerPacket& packet) {
  const bool isConnecting = _connect.has_value();
  if (isConnecting) {
    CompleteConnect(Left(packet.Reason));
    return std::nullopt;
  }
  FailRequests();
  return DisconnectedNetworkPeerPacket{packet.Ts, packet.Reason};
}

// An answer goes to whoever has sent the request. What the server has sent without being asked is returned.
std::optional<NetworkPeerPacket> NetworkPeer::Handle(const ReceivedTransportPeerPacket& received) {
  const std::span<const std::uint8_t> bytes = received.Data.Bytes();
  if (received.Channel == PushChannel) {
    return UnreliableReceivedNetworkPeerPacket{received.Ts, {bytes.begin(), bytes.end()}};
  }
  if (received.Channel != OrderedChannel) return std::nullopt;

  const std::optional<ProtocolPacket> packet = NetworkProtocol::TryDecodePacket(bytes);
  if (!packet) return std::nullopt;
  // Despite its name, a RequestProtocolPacket is what the server sends by itself. On this channel, it can't overtake
  // the answers, as it could on PushChannel.
  if (const auto* push = std::get_if<RequestProtocolPacket>(&*packet)) {
    return ReceivedNetworkPeerPacket{received.Ts, {push->Bytes.begin(), push->Bytes.end()}};
  }
  if (const auto* accepted = std::get_if<AckProtocolPacket>(&*packet)) {
    HandleReply(accepted->Id, accepted->Bytes, /*isAccepted=*/true);
  }
  if (const auto* refused = std::get_if<FailProtocolPacket>(&*packet)) {
    HandleReply(refused->Id, refused->Bytes, /*isAccepted=*/false);
  }
  return std::nullopt;
}

// _pending holds the requests that aren't answered yet, the oldest first.
void NetworkPeer::HandleReply(std::int32_t id, std::span<const std::uint8_t> body, bool isAccepted) {
  const bool isTooLate = _timedOut.erase(id) > 0;
  if (isTooLate) {
    // The connection is slow, so later requests get twice the time, up to a limit.
    _timeout = std::max(_timeout, std::min(2 * _timeout, LongestTimeout));
  }
  const bool hasEnded = id < FirstId();
  const bool wasNeverAsked = id >= _nextId;
  if (hasEnded || wasNeverAsked) return;

  SentRequest& request = _pending[static_cast<std::size_t>(id - FirstId())];
  std::optional<Deferred<Reply>> promise = std::exchange(request.Promise, std::nullopt);
  if (!promise) return;  // the request was answered before

  // A request's number tells its position in _pending. So an answered request stays there until all before it are
  // answered too.
  while (!_pending.empty() && !_pending.front().Promise) _pending.pop_front();
  promise->Complete(ReadReply(body, isAccepted));
}

void NetworkPeer::CompleteConnect(IEither<std::int32_t, Unit> result) {
  // _connect is cleared first, because whoever gets the result may call Connect again at once.
  std::optional<Deferred<IEither<std::int32_t, Unit>>> connect = std::exchange(_connect, std::nullopt);
  if (connect) connect->Complete(std::move(result));
}

void NetworkPeer::FailRequests() {
  // The sender of a failed request may send it again at once. The new request is for the next connection, so only the
  // requests that exist now fail.
  const std::int32_t end = _nextId;
  while (!_pending.empty() && FirstId() < end) FailFirst("disconnect");
}

// The oldest requests come first in _pending.
void NetworkPeer::CheckDeadlines() {
  const std::int64_t now = ToInteger(_now.Get());
  while (!_pending.empty() && _pending.front().Deadline <= now) {
    const bool isAnswered = !_pending.front().Promise;
    if (!isAnswered) _timedOut.insert(FirstId());
    FailFirst("timeout");
  }
}

void NetworkPeer::FailFirst(std::string_view error) {
  std::optional<Deferred<Reply>> promise = std::move(_pending.front().Promise);
  _pending.pop_front();
  if (promise) promise->Complete(Left(StringValue(error)));
}

}  // namespace Framework
