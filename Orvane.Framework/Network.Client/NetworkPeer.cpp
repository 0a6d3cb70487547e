#include "Orvane.Framework/Network.Client/NetworkPeer.h"

#include <algorithm>
#include <utility>

#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace Framework {
namespace {

constexpr std::uint8_t OrderedChannel = 0;
constexpr std::uint8_t PushChannel = 1;
constexpr std::int32_t LongestTimeout = 24'000;

}  // namespace

Awaiter<IEither<std::int32_t, Unit>> NetworkPeer::Connect(const IpAddress& address, std::int32_t port,
                                                          std::int32_t startRtt) {
  _connect.emplace();
  _transport.Connect(address, port, startRtt);
  return _connect->GetAwaiter();
}

// An id is used up even when its packet can't be written.
template <class Encode>
Awaiter<Reply> NetworkPeer::Send(Encode encode) {
  Pending& pending = _pending.emplace_back(ToInteger(_now.Get()) + _timeout, std::nullopt);
  PacketData packet = encode(_nextId++);
  Awaiter<Reply> reply = pending.Promise.emplace().GetAwaiter();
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
    if (auto result = std::visit([this](const auto& kind) { return Handle(kind); }, *packet)) return result;
  }
  CheckDeadlines();
  return std::nullopt;
}

void NetworkPeer::Dispose() {
  CompleteConnect(Left(HostStoppedReason));
  FailAll();
}

std::optional<NetworkPeerPacket> NetworkPeer::Handle(const ConnectedTransportPeerPacket&) {
  CompleteConnect(Right(Unit()));
  return std::nullopt;
}

std::optional<NetworkPeerPacket> NetworkPeer::Handle(const DisconnectedTransportPeerPacket& packet) {
  if (_connect) {
    CompleteConnect(Left(packet.Reason));
    return std::nullopt;
  }
  FailAll();
  return DisconnectedNetworkPeerPacket{packet.Ts, packet.Reason};
}

std::optional<NetworkPeerPacket> NetworkPeer::Handle(const ReceivedTransportPeerPacket& received) {
  const std::span<const std::uint8_t> bytes = received.Data.Bytes();
  if (received.Channel == PushChannel) {
    return UnreliableReceivedNetworkPeerPacket{received.Ts, {bytes.begin(), bytes.end()}};
  }
  if (received.Channel != OrderedChannel) return std::nullopt;
  const std::optional<ProtocolPacket> packet = NetworkProtocol::TryDecodePacket(bytes);
  if (!packet) return std::nullopt;
  if (const auto* push = std::get_if<RequestProtocolPacket>(&*packet)) {
    return ReceivedNetworkPeerPacket{received.Ts, {push->Bytes.begin(), push->Bytes.end()}};
  }
  if (const auto* ack = std::get_if<AckProtocolPacket>(&*packet)) HandleReply(ack->Id, ack->Bytes, true);
  if (const auto* fail = std::get_if<FailProtocolPacket>(&*packet)) HandleReply(fail->Id, fail->Bytes, false);
  return std::nullopt;
}

void NetworkPeer::HandleReply(std::int32_t id, std::span<const std::uint8_t> body, bool isAccepted) {
  if (id < FirstId()) _timeout = std::max(_timeout, std::min(2 * _timeout, LongestTimeout));
  if (id < FirstId() || id >= _nextId) return;
  auto promise = std::exchange(_pending[static_cast<std::size_t>(id - FirstId())].Promise, std::nullopt);
  if (!promise) return;
  while (!_pending.empty() && !_pending.front().Promise) _pending.pop_front();
  IValue value;
  try {
    value = MessagePackDecoder::Decode(body);
  } catch (const Error&) {
    value = StringValue("invalid_reply");
    isAccepted = false;
  }
  promise->Complete(isAccepted ? Reply(Right(std::move(value))) : Reply(Left(std::move(value))));
}

void NetworkPeer::CompleteConnect(IEither<std::int32_t, Unit> result) {
  if (auto connect = std::exchange(_connect, std::nullopt)) connect->Complete(std::move(result));
}

// Those who hear of a failure may send again, which is for the next connection, or dispose this peer.
void NetworkPeer::FailAll() {
  const std::int32_t end = _nextId;
  while (!_pending.empty() && FirstId() < end) FailFirst("disconnect");
}

void NetworkPeer::CheckDeadlines() {
  const std::int64_t now = ToInteger(_now.Get());
  while (!_pending.empty() && _pending.front().Deadline <= now) FailFirst("timeout");
}

void NetworkPeer::FailFirst(std::string_view error) {
  auto promise = std::move(_pending.front().Promise);
  _pending.pop_front();
  if (promise) promise->Complete(Left(StringValue(error)));
}

}  // namespace Framework
