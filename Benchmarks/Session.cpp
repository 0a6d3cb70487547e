// 100,000 small requests and their replies, 100 of them under way at a time: a session with the game server against a
// bare ENet echo of the same bytes.
#include <benchmark/benchmark.h>

#include <atomic>
#include <thread>

#include "LocalServer/GameServer.h"
#include "Orvane.Framework/Network.Client/EnetHost.h"
#include "Orvane.Local.Network/Session/NetworkComponent.h"

namespace {

using namespace Framework;

constexpr int Requests = 100'000;
constexpr int UnderWay = 100;
constexpr AddressFamily Family = AddressFamily::IPv4;

const Bytes Message = [] {
  BinaryWriteStream stream;
  stream.WriteString("get_user_data_request", 64);
  stream.WriteLong(5, 0, std::numeric_limits<std::int64_t>::max());
  return stream.ToArray();
}();

// Serves in a thread of its own.
class Thread {
 public:
  template <class Serve>
  explicit Thread(Serve serve)
      : _thread([this, serve] {
          while (!_hasToStop) serve();
        }) {}
  ~Thread() {
    _hasToStop = true;
    _thread.join();
  }

 private:
  std::atomic<bool> _hasToStop = false;
  std::thread _thread;
};

class NoLog final : public Network::INetworkLogger {
  void Debug(const std::string&) override {}
  void Warning(const std::string&) override {}
  void Error(const std::string&) override {}
};

Awaiter<> Send(INetworkPeer& peer, int& left, int& done) {
  while (left > 0) {
    --left;
    const Reply reply = co_await peer.Request(Message);
    if (reply.IsLeft()) std::abort();
    ++done;
  }
}

void RoundTripOurs(benchmark::State& state) {
  LocalServer::GameServer server(
      [](const std::string&, const std::string&, BinaryReadStream&) -> Reply { return Right(StringValue("ok")); },
      Family);
  server.Grant("user", "token");
  const Thread thread([&] { server.Serve(1); });

  const RealNow now;
  NoLog log;
  Network::NetworkComponent component([&] { return std::make_unique<EnetHost>(EnetHostOptions(), now); }, now, log);
  component.Start(Family);
  const auto peer = component.PeerOf(Network::NetworkSource::User);
  const auto wait = [&](auto condition) {
    while (!condition()) {
      while (peer->Update()) {
      }
    }
  };
  const auto connected = peer->Connect(IpAddress::Loopback(Family), server.Port(), 0);
  wait([&] { return connected.IsCompleted(); });
  const auto authorized = peer->Authorize("user", "user", "token");
  wait([&] { return authorized.IsCompleted(); });
  for (auto _ : state) {
    int left = Requests;
    int done = 0;
    Tasks tasks;
    for (int i = 0; i < UnderWay; ++i) tasks.Start(Send(*peer, left, done));
    wait([&] { return done == Requests; });
  }
}

void RoundTripOther(benchmark::State& state) {
  const auto serve = [](ENetHost* host, auto handle) {
    ENetEvent event;
    while (enet_host_service(host, &event, 1) > 0) {
      if (event.type == ENET_EVENT_TYPE_RECEIVE) handle(event);
    }
  };
  ENetAddress address = ToEnetAddress(IpAddress::Loopback(Family), 0);
  ENetHost* server = CreateEnetHost(Family, &address, 64, 2);
  address.port = server->address.port;
  {
    const Thread thread([&] {
      serve(server, [](const ENetEvent& event) { enet_peer_send(event.peer, event.channelID, event.packet); });
    });
    ENetHost* client = CreateEnetHost(Family, nullptr, 3, 2);
    ENetPeer* peer = enet_host_connect(client, &address, 2, 0);
    NetworkProtocol protocol;
    const Bytes packet = protocol.EncodeRequest(1, Message);
    const auto send = [&] {
      enet_peer_send(peer, 0, enet_packet_create(packet.data(), packet.size(), ENET_PACKET_FLAG_RELIABLE));
    };
    while (peer->state != ENET_PEER_STATE_CONNECTED) serve(client, [](const ENetEvent&) {});
    for (auto _ : state) {
      int sent = 0;
      int done = 0;
      for (; sent < UnderWay; ++sent) send();
      while (done < Requests) {
        serve(client, [&](const ENetEvent& event) {
          enet_packet_destroy(event.packet);
          ++done;
          if (sent < Requests) {
            ++sent;
            send();
          }
        });
      }
    }
    enet_host_destroy(client);
  }
  enet_host_destroy(server);
}

BENCHMARK(RoundTripOurs)->Name("RoundTrip/ours")->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(RoundTripOther)->Name("RoundTrip/other")->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
