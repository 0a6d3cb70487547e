// 100,000 small requests and their replies, 100 of them under way at a time: a session with the game server against a
// bare ENet echo of the same bytes.
#include <benchmark/benchmark.h>

#include <atomic>
#include <thread>

#include "Engine/Frames/FrameLoop.h"
#include "LocalServer/GameServer.h"
#include "LocalServer/Tests/Client.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Orvane.Local.Network/Commands/SendMessageCommand.h"

namespace {

using namespace Framework;

constexpr int Requests = 100'000;
constexpr int UnderWay = 100;
constexpr AddressFamily Family = AddressFamily::IPv4;

// Serves in a thread of its own.
class Thread {
 public:
  // The flag is declared before the thread and so has its value before the new thread reads it.
  // The function is copied into the thread, but what it captures by reference has to outlive this
  // object.
  template <class Serve>
  explicit Thread(Serve serve)
      : _thread([this, serve] {
          while (!_hasToStop) serve();
        }) {}
  // The flag is looked at between two calls, so the join waits for the current one. A function
  // that didn't return would hold it up for good.
  ~Thread() {
    _hasToStop = true;
    _thread.join();
  }

 private:
  std::atomic<bool> _hasToStop = false;
  std::thread _thread;
};

struct UserRequest final : Message {
  std::string_view Type() const override { return "get_user_data_request"; }
  Replication::LongData Index{*this, "message_index", 0, std::numeric_limits<std::int64_t>::max()};
};

// One of 100 senders that share the two counters. Each takes a request off the count before it
// waits, so with one left and two senders the second finds 0 and ends. The counters are plain
// ints, which requires that the senders run on one thread.
Awaiter<> Send(LocalServer::Client& client, int& left, int& done) {
  const UserRequest message;
  // The message and the command live in the coroutine's frame, so they last through the waits and
  // serve for each request of this sender.
  const Network::Commands::SendMessageCommand command(Network::NetworkSource::User, message);
  while (left > 0) {
    --left;
    const Reply reply = co_await command.Execute(client.Context, client.Component);
    if (reply.IsLeft()) std::abort();
    ++done;
  }
}

void RoundTripOurs(benchmark::State& state) {
  LocalServer::GameServer server(
      [](const std::string&, const std::string&, BinaryReadStream&) -> Reply { return Right(StringValue("ok")); },
      Family);
  server.Grant("user", "token");
  // Declared after the server, so it is stopped and joined before the server is destroyed.
  const Thread thread([&] { server.Serve(1); });

  const Engine::FrameLoop loop;
  Engine::WebRequests web;
  LocalServer::Client client(std::filesystem::temp_directory_path() / "zendrik-benchmark", "http://localhost", web);
  client.Log.IsKeeping = false;
  client.Auth.SetAuthReceived({"user", "localhost", server.Port(), "token"});
  // The user and the token have to be the ones granted to the server above. Connecting is done
  // before the timed loop.
  client.Model.UserPeer.ConnectionData = {"user", "token", IpAddress::Loopback(Family), "localhost", server.Port(), 0};
  client.Model.Start();
  while (!client.IsConnected()) client.Frame();
  for (auto _ : state) {
    int left = Requests;
    int done = 0;
    // Declared after the counters, so the senders go before the ints that they refer to.
    Tasks tasks;
    for (int i = 0; i < UnderWay; ++i) tasks.Start(Send(client, left, done));
    // When nothing is left to send, up to 100 replies are still on their way, so the loop waits
    // for the replies. Yielding gives the server's thread a chance to run.
    for (; done < Requests; std::this_thread::yield()) client.Frame();
  }
}

void RoundTripOther(benchmark::State& state) {
  // Also sends what is queued, as enet_host_service does both. It handles events until none has
  // come for a millisecond, then returns, which lets the thread see its flag.
  const auto serve = [](ENetHost* host, auto handle) {
    ENetEvent event;
    while (enet_host_service(host, &event, 1) > 0) {
      if (event.type == ENET_EVENT_TYPE_RECEIVE) handle(event);
    }
  };
  // Port 0 lets the system choose a free one, which is read back from the host below.
  ENetAddress address = ToEnetAddress(IpAddress::Loopback(Family), 0);
  const auto create = [](const ENetAddress* listensAt, std::size_t peers) {
    ENetHost* host = enet_host_create(listensAt, peers, 2, 0, 0);
    // Both hosts need the same checksum, or they would discard each other's packets.
    host->checksum = enet_crc32;
    return host;
  };
  ENetHost* server = create(&address, 64);
  address.port = server->address.port;
  {
    const Thread thread([&] {
      // Sends the received packet itself back, which hands it over to ENet, so it isn't destroyed
      // here. The client has to destroy what it receives.
      serve(server, [](const ENetEvent& event) { enet_peer_send(event.peer, event.channelID, event.packet); });
    });
    ENetHost* client = create(nullptr, 3);
    ENetPeer* peer = enet_host_connect(client, &address, 2, 0);
    NetworkProtocol protocol;
    // Encoded once, and the bytes are copied into a new packet for each request.
    const PacketData packet = protocol.EncodeRequest(1, MessageEncoder().Encode(UserRequest()));
    const auto send = [&] {
      enet_peer_send(peer, 0,
                     enet_packet_create(packet.Bytes().data(), packet.Bytes().size(), ENET_PACKET_FLAG_RELIABLE));
    };
    while (peer->state != ENET_PEER_STATE_CONNECTED) serve(client, [](const ENetEvent&) {});
    for (auto _ : state) {
      int sent = 0;
      int done = 0;
      // Fills the window with 100 requests. From then on a reply brings about the next: after the
      // first, done is 1 and sent is 101. The last 100 replies send nothing more.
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
  // The block above has ended and joined the thread, so nothing serves this host any longer.
  enet_host_destroy(server);
}

// Wall time counts here, since the server's part of the work is done on another thread.
BENCHMARK(RoundTripOurs)->Name("RoundTrip/ours")->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(RoundTripOther)->Name("RoundTrip/other")->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
