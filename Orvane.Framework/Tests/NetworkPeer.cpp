/*
 * Drives a NetworkPeer without a network or real time. Tests queue packets in a fake transport,
 * set the clock by hand and call Update, which drains the peer and returns a log of what happened
 * in order. A separate NetworkProtocol plays the server and encodes its answers. Request ids count
 * up from 0 in the order of the calls, and the tests rely on that when they answer. The last tests
 * check the protocol's bytes directly.
 */
#include "Orvane.Framework/Network.Client/NetworkPeer.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <queue>
#include <random>

#include "Orvane.Framework/Errors/Errors.h"

using namespace Framework;

namespace {

// "ok" and "no" in MessagePack.
const Bytes Ok{0xA2, 'o', 'k'};
const Bytes No{0xA2, 'n', 'o'};

Bytes Copy(const PacketData& data) {
  return {data.Bytes().begin(), data.Bytes().end()};
}

class FakeTransport final : public ITransportPeer {
 public:
  void Connect(const IpAddress&, std::int32_t, std::int32_t) override {}
  void Disconnect() override {}
  void DisconnectNow() override {}
  // What is sent is dropped, so a request gets an answer only if the test queues one.
  void Send(std::uint8_t channel, PacketData) override { EXPECT_EQ(channel, 0); }
  std::optional<TransportPeerPacket> TryGetPacket() override {
    if (Incoming.empty()) return std::nullopt;
    TransportPeerPacket packet = std::move(Incoming.front());
    Incoming.pop();
    return packet;
  }

  std::queue<TransportPeerPacket> Incoming;
};

class NetworkPeerTest : public testing::Test {
 protected:
  // Notes how a request ends.
  void Request(char name) {
    // The callback keeps its own copy of the awaiter, because the local one is gone by the time an
    // answer comes.
    Awaiter<Reply> reply = _peer.Request(Bytes{1});
    reply.OnCompleted([this, name, reply] {
      const Reply& result = reply.GetResult();
      _log += fmt::format("{}:{} ", name, (result.IsLeft() ? result.AsLeft() : result.AsRight()).AsString());
    });
  }
  void Receive(PacketData data, std::uint8_t channel = 0) {
    _transport.Incoming.push(ReceivedTransportPeerPacket{0, channel, std::move(data)});
  }
  // What one frame brings, in order.
  std::string Update() {
    // Requests that end inside _peer.Update() write to the same log through their callbacks, so
    // their place among the packets shows too.
    while (const auto packet = _peer.Update()) {
      if (const auto* push = std::get_if<ReceivedNetworkPeerPacket>(&*packet)) {
        _log += fmt::format("push{} ", push->Bytes.size());
      } else if (const auto* data = std::get_if<UnreliableReceivedNetworkPeerPacket>(&*packet)) {
        _log += fmt::format("data{} ", data->Bytes.size());
      } else {
        _log += fmt::format("lost{} ", std::get<DisconnectedNetworkPeerPacket>(*packet).Reason);
      }
    }
    return std::exchange(_log, {});
  }

  FakeTransport _transport;
  SetNow _now;
  // Members are built in the order they are declared, so the transport and the clock have to stand
  // above the peer. The 3000 is the time a request may wait at first.
  NetworkPeer _peer{_transport, _now, 3000};
  NetworkProtocol _server;
  std::string _log;
};

TEST_F(NetworkPeerTest, EndsEveryRequestOnce) {
  _now.Set(1000);
  for (const char name : {'a', 'b', 'c'}) Request(name);
  _now.Set(1500);
  Request('d');
  // Request 1 is b. Its failure counts and the later success for the same id is ignored, as is the
  // answer to id 7, which was never asked. An empty answer ends c as invalid.
  Receive(_server.EncodeFail(1, No));
  Receive(_server.EncodeAck(1, Ok));
  Receive(_server.EncodeAck(7, Ok));
  Receive(_server.EncodeAck(2, {}));
  EXPECT_EQ(Update(), "b:no c:invalid_reply ");
  _now.Set(3999);
  EXPECT_EQ(Update(), "");
  // a was sent at 1000 and ends exactly 3000 later; d, sent at 1500, has 500 left.
  _now.Set(4000);
  EXPECT_EQ(Update(), "a:timeout ");
  Receive(_server.EncodeAck(0, Ok));
  Receive(_server.EncodeAck(3, Ok));
  EXPECT_EQ(Update(), "d:ok ");
}

TEST_F(NetworkPeerTest, ALineWhoseAnswersComeLateGetsMoreTime) {
  for (const char name : {'a', 'b'}) Request(name);
  Receive(_server.EncodeAck(1, Ok));
  EXPECT_EQ(Update(), "b:ok ");
  _now.Set(3000);
  EXPECT_EQ(Update(), "a:timeout ");
  // This answer to a comes after its timeout. It ends nothing, but from now on requests may wait
  // longer: c is sent at 3000 and still accepts its answer at 8000.
  Receive(_server.EncodeAck(0, Ok));
  EXPECT_EQ(Update(), "");
  Request('c');
  _now.Set(8000);
  Receive(_server.EncodeAck(2, Ok));
  EXPECT_EQ(Update(), "c:ok ");
  // An answer that comes twice isn't late.
  for (const int id : {0, 1, 2}) Receive(_server.EncodeAck(id, Ok));
  EXPECT_EQ(Update(), "");
  Request('d');
  // d has waited 6000. Had the repeated answers counted as late ones, it might have been given
  // more time still.
  _now.Set(14'000);
  EXPECT_EQ(Update(), "d:timeout ");
}

TEST_F(NetworkPeerTest, ADisconnectEndsWhatWaitsForTheConnection) {
  const auto first = _peer.Connect({}, 1, 0);
  Request('a');
  // The connection was never made, so the reason goes to the one who called Connect. No lost
  // packet is reported, and a goes on waiting.
  _transport.Incoming.push(DisconnectedTransportPeerPacket{0, 5});
  EXPECT_EQ(Update(), "");
  EXPECT_EQ(first.GetResult().AsLeft(), 5);

  const auto second = _peer.Connect({}, 1, 0);
  _transport.Incoming.push(ConnectedTransportPeerPacket{0});
  EXPECT_EQ(Update(), "");
  EXPECT_TRUE(second.GetResult().IsRight());

  // One that hears of it sends again: that request is for the next connection.
  const Awaiter<Reply> retried = _peer.Request(Bytes{1});
  // r is requested while the peer is still ending the others. It has to survive that round, and
  // gets id 3.
  retried.OnCompleted([this] { Request('r'); });
  Request('b');
  Receive(_server.EncodePush(Bytes(4)));
  _transport.Incoming.push(DisconnectedTransportPeerPacket{0, 6});
  // Packets on channel 1 come out as plain data without being decoded, even behind a disconnect.
  Receive(PacketData(Bytes(2)), 1);
  EXPECT_EQ(Update(), "push4 a:disconnect b:disconnect lost6 data2 ");
  Receive(_server.EncodeAck(3, Ok));
  EXPECT_EQ(Update(), "r:ok ");

  const auto third = _peer.Connect({}, 1, 0);
  Request('c');
  _peer.Dispose();
  // Dispose ends the pending connect and the request at once, so the log is read without an
  // Update.
  EXPECT_EQ(third.GetResult().AsLeft(), HostStoppedReason);
  EXPECT_EQ(_log, "c:disconnect ");
}

TEST_F(NetworkPeerTest, NothingThatTheServerSendsDoesHarm) {
  std::mt19937 random(5);
  Request('a');
  for (int i = 0; i < 20'000; ++i) {
    // A packet of the right kind for an id that nobody waits for, with a few wrong bytes or cut short.
    Bytes packet = Copy(random() % 2 ? _server.EncodeAck(7, Ok) : _server.EncodePush(Ok));
    for (auto changes = random() % 4; changes > 0; --changes) {
      packet[random() % packet.size()] = static_cast<std::uint8_t>(random());
    }
    packet.resize(random() % (packet.size() + 1));
    Receive(PacketData(packet), static_cast<std::uint8_t>(random() % 3));
  }
  // The result is dropped, since damage may happen to produce a valid push or an answer to a. What
  // counts is that b still works afterwards.
  Update();
  Request('b');
  Receive(_server.EncodeAck(1, Ok));
  EXPECT_EQ(Update(), "b:ok ");
}

TEST(NetworkProtocol, WritesTheAgreedBytes) {
  NetworkProtocol protocol;
  // A large packet goes first, so that anything it left in the protocol would show in the small
  // ones.
  protocol.EncodeRequest(1, Bytes(5000));
  EXPECT_EQ(Copy(protocol.EncodeRequest(0, Bytes{1, 2, 3})), Bytes({1, 0, 0, 0, 3, 0, 0, 0, 1, 2, 3}));
  EXPECT_EQ(Copy(protocol.EncodeRequest(5, {})), Bytes({0x0B, 0, 0, 0, 0, 0, 0, 0}));
  // The length 3 of "pee" lies across two slots: its low bit is the 0x80 that ends the first, its
  // next bit the 1 that starts the second. "de" stands between them, because its length ended in
  // the first slot.
  EXPECT_EQ(Copy(protocol.EncodeAuthorize(7, "de", "pee", "t")),
            Bytes({0x0E, 0, 0, 0, 2, 0, 0, 0x80, 'd', 'e', 1, 0, 0, 0x40, 0, 0, 0, 0, 'p', 'e', 'e', 't'}));
  EXPECT_THROW(protocol.EncodeRequest(-1, {}), ArgumentRangeError);
  EXPECT_EQ(Copy(protocol.EncodeAck(2, Bytes{8})), Bytes({0x09, 0, 0, 0, 2, 0, 0, 0, 8}));
}

TEST(NetworkProtocol, RefusesWhatTheServerMayNotSend) {
  // The kind takes two bits and a length 31, so an empty push needs 33 bits and therefore a fifth
  // byte. An answer has its id before the length, which puts a length of 2 into the fifth byte as
  // 4. Bytes beyond the claimed length are accepted.
  const struct {
    Bytes Packet;
    bool IsValid;
  } cases[] = {
      {{}, false},
      {{0, 0, 0, 0}, false},    // ends within the length
      {{0, 0, 0, 0, 0}, true},  // an empty push
      {{3, 0, 0, 0, 0, 0, 0, 0}, false},
      {{1, 0, 0, 0, 4, 0, 0, 0, 1}, false},  // two bytes claimed, one there
      {{1, 0, 0, 0, 4, 0, 0, 0, 1, 2, 3}, true},
      {{0xFC, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF}, false},
  };
  for (const auto& [packet, isValid] : cases) {
    EXPECT_EQ(NetworkProtocol::TryDecodePacket(packet).has_value(), isValid) << testing::PrintToString(packet);
  }
}

}  // namespace
