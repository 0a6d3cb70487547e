/*
 * Runs the ENet host against a small echo server, for IPv4 and IPv6. The server moves only when a
 * test serves it, so waiting for a packet of a peer alternates between looking for the packet and
 * serving. Waiting for a packet of the host leaves the server at rest. The tests go through
 * connecting, sending, the reasons for a disconnection, failures of the host and, with a simulated
 * clock, a slow line that drops large datagrams.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <optional>
#include <queue>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Network.Client/EnetHost.h"
#include "Orvane.Framework/Network.Client/EnetSockets.h"
#include "Orvane.Framework/Tests/Families.h"
#include "Orvane.Framework/Tests/NoFreeFiles.h"

using namespace Framework;

namespace {

// A server that the test serves by hand: it sends back what it gets, on the same channel.
class EchoServer {
 public:
  explicit EchoServer(AddressFamily family) : Address(IpAddress::Loopback(family)) {
    // Port 0 lets the system choose a free one, which Port() then reads from the host.
    const ENetAddress address = ToEnetAddress(Address, 0);
    _host = CreateEnetHost(family, &address, 8, 2);
  }
  ~EchoServer() { enet_host_destroy(_host); }

  std::int32_t Port() const { return _host->address.port; }

  void Serve() {
    ENetEvent event;
    // The timeout of 0 handles what has arrived and returns at once, so this has to be called
    // again and again.
    while (enet_host_service(_host, &event, 0) > 0) {
      if (event.type == ENET_EVENT_TYPE_CONNECT) Client = event.peer;
      // The end of an older connection may be noticed after a newer one has begun, and must not
      // clear the newer Client.
      if (event.type == ENET_EVENT_TYPE_DISCONNECT && event.peer == Client) Client = nullptr;
      if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_peer_send(event.peer, event.channelID, event.packet);
    }
  }

  const IpAddress Address;
  ENetPeer* Client = nullptr;

 private:
  ENetHost* _host;
};

class Transport : public testing::TestWithParam<AddressFamily> {
 protected:
  // Serves the server until the peer has something to say.
  std::optional<TransportPeerPacket> Next(ITransportPeer& peer) {
    std::optional<TransportPeerPacket> packet;
    // The condition itself takes the packet. If the time runs out, the result is empty.
    Wait([&] { return (packet = peer.TryGetPacket()).has_value(); });
    return packet;
  }
  // The server rests, so that nobody is connected meanwhile.
  std::optional<HostPacket> Next(IHost& host) {
    std::optional<HostPacket> packet;
    Until([&] { return (packet = host.TryGetPacket()).has_value(); });
    return packet;
  }
  void Wait(const std::function<bool()>& condition) {
    Until([&] {
      // Checked before serving, so the server does nothing more once the condition holds.
      if (condition()) return true;
      _server.Serve();
      return false;
    });
  }
  static void Until(const std::function<bool()>& condition) {
    // Gives up silently after 10 seconds; the caller has to check what it got.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!condition() && std::chrono::steady_clock::now() < end) {
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
  }
  void Connect(ITransportPeer& peer) {
    peer.Connect(_server.Address, _server.Port(), 0);
    // A failed ASSERT leaves only this function, and the calling test goes on.
    ASSERT_TRUE(Holds<ConnectedTransportPeerPacket>(Next(peer)));
  }
  template <class T, class Packet>
  static bool Holds(const std::optional<Packet>& packet) {
    return packet && std::holds_alternative<T>(*packet);
  }
  static std::optional<std::int32_t> ReasonOf(const std::optional<TransportPeerPacket>& packet) {
    // Any other packet, or none, gives nullopt, so that a comparison with a reason fails instead
    // of throwing.
    if (!Holds<DisconnectedTransportPeerPacket>(packet)) return std::nullopt;
    return std::get<DisconnectedTransportPeerPacket>(*packet).Reason;
  }

  EchoServer _server{FamilyOrSkip(GetParam())};
  RealNow _now;
  // Made from _now, so it has to be declared after it. It is also destroyed before the clock and
  // the server.
  EnetHost _host{{}, _now};
};

INSTANTIATE_TEST_SUITE_P(Families, Transport, testing::Values(AddressFamily::IPv4, AddressFamily::IPv6),
                         [](const auto& test) { return test.param == AddressFamily::IPv4 ? "IPv4" : "IPv6"; });

TEST_P(Transport, CarriesPacketsOverOneConnectionAfterAnother) {
  const Bytes small{1, 2, 3};
  ITransportPeer& peer = _host.Create();
  ASSERT_TRUE(_host.Start(GetParam()));
  EXPECT_FALSE(_host.Start(GetParam()));
  // This packet has to be dropped. If it were kept until the connection stands, its echo would
  // upset the count in the first round.
  peer.Send(0, PacketData(small));  // there is no connection yet

  const Bytes large(100'000, 7);
  for (int round = 0; round < 3; ++round) {
    Connect(peer);
    peer.Send(0, PacketData(small));
    peer.Send(1, PacketData(large));
    int received = 0;
    for (int i = 0; i < 2; ++i) {
      const auto packet = Next(peer);
      ASSERT_TRUE(Holds<ReceivedTransportPeerPacket>(packet));
      const auto& data = std::get<ReceivedTransportPeerPacket>(*packet);
      EXPECT_TRUE(std::ranges::equal(data.Data.Bytes(), data.Channel == 0 ? small : large));
      // Either channel may answer first. Channel 0 counts 1 and channel 1 counts 2, so a sum of 3
      // means one packet from each, while 2 or 4 would mean the same channel twice.
      received += 1 + data.Channel;
    }
    EXPECT_EQ(received, 3);

    if (round == 0) {
      peer.Disconnect();
    } else if (round == 1) {
      peer.DisconnectNow();
    } else {
      enet_peer_disconnect(_server.Client, 77);
    }
    // A disconnection asked for on this side gives reason 0; the server's own number, 77, comes
    // through unchanged.
    EXPECT_EQ(ReasonOf(Next(peer)), round == 2 ? 77 : 0);
  }
}

TEST_P(Transport, TellsWhyThereIsNoConnection) {
  ITransportPeer& connected = _host.Create();
  ITransportPeer& refused = _host.Create();
  ASSERT_TRUE(_host.Start(GetParam()));
  Connect(connected);
  {
    // Nobody calls Serve for this server, so the attempt to connect stays unanswered. Meanwhile
    // Next goes on serving the other one, which keeps `connected` alive.
    const EchoServer silent(GetParam());
    refused.Connect(silent.Address, silent.Port(), 5);
    EXPECT_EQ(ReasonOf(Next(refused)), TimeoutReason);
  }
  _host.Stop();
  EXPECT_EQ(ReasonOf(Next(connected)), HostStoppedReason);
  EXPECT_TRUE(Holds<StoppedHostPacket>(Next(_host)));
  connected.Connect(_server.Address, _server.Port(), 0);
  // Connecting to a stopped host has no effect, and `refused`, which had lost its connection
  // before, isn't told a second time.
  EXPECT_FALSE(_host.TryGetPacket() || connected.TryGetPacket() || refused.TryGetPacket());
}

// The host was started for the other family.
TEST_P(Transport, ConnectingAgainReplacesTheConnection) {
  ITransportPeer& peer = _host.Create();
  ASSERT_TRUE(_host.Start(GetParam() == AddressFamily::IPv4 ? AddressFamily::IPv6 : AddressFamily::IPv4));
  for (int i = 0; i < 10; ++i) {
    Connect(peer);
    // Even rounds leave the connection standing, so that the next Connect has to replace it; odd
    // rounds drop it just before. Either way the next packet has to be the new connection's, with
    // no disconnection ahead of it.
    if (i % 2) peer.DisconnectNow();
  }
  EXPECT_FALSE(_host.TryGetPacket());
}

TEST_P(Transport, DoesNotStartWhereNothingCouldWakeItsThread) {
  const INow& now = _now;
  std::optional<NoFreeFiles> noFreeFiles(std::in_place);
  EnetHost host{{}, now};
  // The shortage covers only the construction of the host. Start has to fail even though files can
  // be opened again by then.
  noFreeFiles.reset();
  EXPECT_THROW(host.Start(GetParam()), InvalidOperationError);
}

// The server still holds the connection of the run that was killed.
TEST_P(Transport, ANewRunIsNotTakenForTheOneBefore) {
  const ENetAddress server = ToEnetAddress(_server.Address, static_cast<std::uint16_t>(_server.Port()));
  ENetAddress client = ToEnetAddress(_server.Address, 0);
  for (int run = 0; run < 5; ++run) {
    // Clearing Client lets the wait below notice a new connection; `before` stays for the
    // comparison.
    const ENetPeer* const before = std::exchange(_server.Client, nullptr);
    ENetHost* const host = CreateEnetHost(GetParam(), &client, 1, 2);
    // The first run gets any free port and the later ones take the same again, so to the server
    // they all come from one address.
    client.port = host->address.port;
    enet_host_connect(host, &server, 2, 0);
    Wait([&] { return enet_host_service(host, nullptr, 0) != 0 || _server.Client; });
    // The old connection still occupies its peer, so a run that was recognised as new has to
    // appear as a different one.
    EXPECT_TRUE(_server.Client && _server.Client != before) << run;
    enet_host_destroy(host);
  }
}

TEST_P(Transport, AnErrorEndsTheHostAndReachesTheMainThread) {
  std::vector<ITransportPeer*> peers;
  for (int i = 0; i < 4; ++i) peers.push_back(&_host.Create());
  ASSERT_TRUE(_host.Start(GetParam()));
  for (ITransportPeer* peer : peers) peer->Connect(_server.Address, _server.Port(), 0);
  // The server rests here, so no peer gets a connected packet before the fourth Connect fails.
  // That is why the first packet of the other three is the disconnection.
  const auto packet = Next(_host);
  ASSERT_TRUE(Holds<ExceptionHostPacket>(packet));
  EXPECT_EQ(Describe(std::get<ExceptionHostPacket>(*packet).Exception), "Host connect call failed.");
  for (int i = 0; i < 3; ++i) EXPECT_EQ(ReasonOf(Next(*peers[static_cast<std::size_t>(i)])), HostStoppedReason);
  EXPECT_FALSE(peers[3]->TryGetPacket());
  _host.Stop();  // too late for this run, and not meant for the next
  EXPECT_TRUE(_host.Start(GetParam()));
  Connect(*peers[0]);
}

// A line that needs 0.8 s in each direction, and loses large datagrams, as many tunnels do. Its time passes only by
// Pass.
class SlowTunnel {
 public:
  SlowTunnel() {
    EnetTime = 1;
    DatagramInterceptor = [this](Datagram datagram) {
      // That leaves 1232 bytes. A larger datagram simply vanishes, without an error for the
      // sender.
      constexpr std::size_t most = 1280 - 48;  // without the headers of IPv6 and UDP
      if (datagram.Data.size() <= most) _underWay.emplace(EnetTime + 800, std::move(datagram));
    };
  }
  ~SlowTunnel() {
    // The interceptor holds `this` and is shared with the other tests, so it has to go before the
    // tunnel does.
    DatagramInterceptor = nullptr;
    EnetTime = 0;
  }

  void Pass(std::uint32_t milliseconds) {
    EnetTime += milliseconds;
    // Every datagram takes the same 800 ms and the clock only moves forward, so the first in the
    // queue is also the first due. One sent at 11 goes out once the clock shows 811.
    for (; !_underWay.empty() && _underWay.front().first <= EnetTime; _underWay.pop()) _underWay.front().second.Send();
  }

 private:
  std::queue<std::pair<std::uint32_t, Datagram>> _underWay;
};

TEST(TransportOverASlowTunnel, CarriesLargePackets) {
  // Declared first, so that it is destroyed after the server and the host, whose datagrams pass
  // through it.
  SlowTunnel line;
  EchoServer server(AddressFamily::IPv4);
  const RealNow now;
  EnetHost host({}, now);
  ITransportPeer& peer = host.Create();
  ASSERT_TRUE(host.Start(AddressFamily::IPv4));
  const auto next = [&] {
    std::optional<TransportPeerPacket> packet;
    // 3000 steps of 10 ms are 30 seconds on the tunnel's clock. If nothing arrives, value() throws
    // and the test fails.
    for (int i = 0; i < 3000 && !packet; ++i) {
      line.Pass(10);
      server.Serve();
      packet = peer.TryGetPacket();
    }
    return packet;
  };
  peer.Connect(server.Address, server.Port(), 0);
  ASSERT_TRUE(std::holds_alternative<ConnectedTransportPeerPacket>(next().value()));

  // At 1232 bytes each, this takes at least 82 datagrams in each direction.
  const Bytes large(100'000, 7);
  peer.Send(0, PacketData(large));
  const TransportPeerPacket answer = next().value();
  ASSERT_TRUE(std::holds_alternative<ReceivedTransportPeerPacket>(answer));
  EXPECT_TRUE(std::ranges::equal(std::get<ReceivedTransportPeerPacket>(answer).Data.Bytes(), large));
}

}  // namespace
