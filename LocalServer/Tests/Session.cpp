#include <gmock/gmock.h>

#include <iostream>
#include <random>

#include "LocalServer/BadNetwork.h"
#include "LocalServer/Tests/Online.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Orvane.Framework/Tests/Families.h"
#include "Orvane.Local.Network/Commands/SendMessageCommand.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Network;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

constexpr auto Families = {AddressFamily::IPv4, AddressFamily::IPv6};

std::string NameOf(AddressFamily family) {
  return family == AddressFamily::IPv4 ? "IPv4" : "IPv6";
}

struct TestMessage final : Message {
  explicit TestMessage(std::string_view type) : _type(type) {}
  std::string_view Type() const override { return _type; }

 private:
  std::string_view _type;
};

class Session : public Online, public testing::WithParamInterface<AddressFamily> {
 protected:
  Session() : Online(FamilyOrSkip(GetParam())) {}

  std::unique_ptr<Client> Connect() {
    auto client = Start("phone");
    GetToken(*client);
    client->Model.Start();
    RunUntil(*client, [&] { return client->IsConnected(); });
    return client;
  }
  // The client prefers this address to the server's. The IPv6 one leads nowhere, and the system refuses to send to the
  // IPv4 one.
  static IpAddress Nowhere() {
    return IpAddress::Parse(GetParam() == AddressFamily::IPv6 ? "2001:db8::1" : "255.255.255.255").value();
  }
  // The reply or the failure.
  std::string Send(Client& client, const char* type) {
    const TestMessage message(type);
    const Reply reply = Wait(
        client, Commands::SendMessageCommand(NetworkSource::User, message).Execute(client.Context, client.Component));
    return (reply.IsRight() ? reply.AsRight() : reply.AsLeft()).AsString();
  }
};
INSTANTIATE_TEST_SUITE_P(Over, Session, testing::ValuesIn(Families),
                         [](const auto& test) { return NameOf(test.param); });

TEST_P(Session, ConnectsByItselfAndExchangesMessages) {
  const auto client = Connect();
  EXPECT_THAT(client->Log.Lines, Contains("D: network state machine changed state from StartHost to Running"));
  EXPECT_THAT(client->Log.Lines, Contains("D: peer = User change state from Authorizing to Authorized"));
  const std::string uid = client->Model.Uid();
  EXPECT_EQ(Send(*client, "get_user_data_request"), uid);
  EXPECT_EQ(Send(*client, "unknown"), "error");
  EXPECT_THAT(client->Log.Lines, Contains("W: request error. Message: unknown, error: error"));

  std::string pushed;
  const Listener first(client->Model.UserPeer.PacketReceived.OnCall, [&](const ReceivedNetworkPeerPacket& packet) {
    pushed += "a" + std::to_string(packet.Bytes[0]);
  });
  const Listener second(
      client->Model.UserPeer.UnreliablePacketReceived.OnCall,
      [&](const UnreliableReceivedNetworkPeerPacket& packet) { pushed += "b" + std::to_string(packet.Bytes[0]); });
  ASSERT_TRUE(_game.Push(uid, {1}, 0));
  RunUntil(*client, [&] { return !pushed.empty(); });
  ASSERT_TRUE(_game.Push(uid, {2}, 1));
  RunUntil(*client, [&] { return pushed == "a1b2"; });

  _game.AnswerAfter = std::chrono::milliseconds(50);
  const Listener late(client->Errors.CriticalErrorReceived.OnCall, [](const std::string&) { FAIL(); });
  client->AnswersNow.Late = 0;
  const auto slow = client->UserPeer()->Request(Bytes{1});
  client->AnswersNow.Late = 3000;
  EXPECT_EQ(Wait(*client, slow).AsLeft().AsString(), "timeout");

  for (const std::string& line : client->Log.Lines) {
    EXPECT_EQ(line.find(client->Auth.Token().Value()->Key), std::string::npos) << line;
    EXPECT_EQ(line.find(_granted[uid]), std::string::npos) << line;
  }
  client->Model.Stop();
  EXPECT_EQ(Send(*client, "get_user_data_request"), "disconnect");
}

TEST_P(Session, ARefusalIsMendedOrReported) {
  const auto client = Connect();
  std::string critical;
  const Listener listener(client->Errors.CriticalErrorReceived.OnCall,
                          [&](const std::string& text) { critical = text; });
  const auto token = [&] { return _granted[client->Model.Uid()]; };
  const struct {
    std::string Refusal;
    std::string Critical;
  } cases[] = {
      {"already_connected", ""},
      {"destination_error", ""},
      {"invalid_token",
       "received network error = InvalidToken { Source = NetworkSource { Id = User }, Error = the session token was "
       "refused as invalid } to restart game"},
      {"authorization_error",
       "received network error = AuthorizationError { Source = NetworkSource { Id = User }, Error = "
       "authorization_error } to restart game"},
      {"", "\"...\""},  // the token itself
  };
  for (const auto& [refusal, expected] : cases) {
    _game.RefuseWith = refusal.empty() ? token() : refusal;
    client->Log.Lines.clear();
    _game.Cut();
    const std::string logged = "D: \"" + (refusal.empty() ? "..." : refusal) + "\"";
    RunUntil(*client, [&] { return testing::Value(client->Log.Lines, Contains(logged)); });
    EXPECT_EQ(critical, expected);
    EXPECT_THAT(client->Log.Lines, Not(Contains(HasSubstr(token()))));
    critical.clear();
    _game.RefuseWith.reset();
    // What was reported is for the player to decide on. Here, a new connection tries again.
    if (!expected.empty()) _game.Cut();
    RunUntil(*client, [&] { return client->IsConnected(); });
  }
}

TEST_P(Session, ASlowServerIsAskedAgainToLetThePlayerIn) {
  const auto client = Connect();
  const Listener critical(client->Errors.CriticalErrorReceived.OnCall, [](const std::string&) { FAIL(); });
  _game.AnswerAfter = std::chrono::milliseconds(50);
  for (int times = 1; times <= 3; ++times) {
    client->Log.Lines.clear();
    _game.Cut();
    RunUntil(*client, [&] { return client->Peer.State() == NetworkPeerState::Authorizing; });
    client->AnswersNow.Late += 24'000;
    RunUntil(*client, [&] { return client->IsConnected(); });
    EXPECT_THAT(client->Log.Lines, Contains("D: \"timeout\""));
  }
}

TEST_P(Session, ConnectsAnewIfALateAnswerHasLetThePlayerIn) {
  const auto client = Connect();
  const std::string first = _granted[client->Model.Uid()];
  _game.AnswerAfter = std::chrono::milliseconds(50);
  _game.Cut();
  RunUntil(*client, [&] { return client->Peer.State() == NetworkPeerState::Authorizing; });
  client->AnswersNow.Late += 24'000;
  RunUntil(*client, [&] { return testing::Value(client->Log.Lines, Contains("D: \"timeout\"")); });
  _game.RefuseWith = "already_connected";
  RunUntil(*client, [&] { return _granted[client->Model.Uid()] != first; });
  _game.RefuseWith.reset();
  RunUntil(*client, [&] { return client->IsConnected(); });
}

TEST_P(Session, TriesTheOtherAddressesOfItsServer) {
  const auto client = Start("phone");
  client->Names.Other = Nowhere();
  client->Params.EnetMinTimeout = client->Params.EnetMaxTimeout = 10;
  GetToken(*client);
  client->Model.Start();
  const auto failures = [&] {
    return std::ranges::count(client->Log.Lines, "D: NetworkError added to NetworkErrorsModel, type: ConnectFailed");
  };
  RunUntil(*client, [&] { return client->IsConnected(); });
  EXPECT_EQ(failures(), 1);

  // The server is away for a moment. That is no reason to leave the address.
  PeerConnectionData& data = *client->Model.UserPeer.ConnectionData;
  const IpAddress good = data.Address;
  data.Port = 1;
  data.StartRtt = 5;
  _game.Cut();
  RunUntil(*client, [&] { return failures() == 3; });
  EXPECT_EQ(data.Address, good);
  RunUntil(*client, [&] { return failures() == 4; });
  EXPECT_EQ(data.Address, client->Names.Other);
}

TEST_P(Session, AsksWhereItsServerHasGone) {
  const auto client = Connect();
  const Listener critical(client->Errors.CriticalErrorReceived.OnCall, [](const std::string&) { FAIL(); });
  client->Names.Other = Nowhere();
  client->Params.EnetMinTimeout = client->Params.EnetMaxTimeout = 10;
  PeerConnectionData& data = *client->Model.UserPeer.ConnectionData;
  const auto leaveServer = [&] {
    data.Port = 1;  // nobody is there
    data.StartRtt = 5;
    client->Model.Stop();
  };
  leaveServer();
  RunUntil(*client, [&] { return client->IsConnected(); });
  EXPECT_EQ(data.Port, _game.Port());

  // The account service's answer is lost, and then the old server comes back. It only knows the new grant.
  const std::string old = _granted[client->Model.Uid()];
  _http.AnswersHalf = true;
  leaveServer();
  RunUntil(*client, [&] { return _granted[client->Model.Uid()] != old; });
  _http.AnswersHalf = false;
  data.Port = _game.Port();
  RunUntil(*client, [&] { return client->IsConnected(); });
  EXPECT_THAT(client->Log.Lines, Contains("D: \"invalid_token\""));
}

TEST_P(Session, StartsItsHostAgainUntilItRuns) {
  const auto client = Start("phone");
  GetToken(*client);
  client->Params.MaxConnections = 0;
  client->Model.Start();
  const std::string duplicate =
      "W: Duplicate network error received: NotStarted { Source = NetworkSource { Id = Host }, Error =  }";
  RunUntil(*client, [&] { return testing::Value(client->Log.Lines, Contains(duplicate)); });
  client->Params.MaxConnections = 3;
  RunUntil(*client, [&] { return client->IsConnected(); });
  EXPECT_FALSE(client->Errors.Remove(NetworkSource::Host));
}

TEST_P(Session, GetsANewTokenThoughTheHostStopsMeanwhile) {
  const auto client = Start("phone");
  const ValidToken old = GetToken(*client);
  _http.AnswerWith = {400, "database_not_found"};
  client->Model.Start();
  RunUntil(*client, [&] { return client->SignIn.State() == NetworkAuthState::GuestAuthorizing; });
  client->Params.MaxConnections = 0;
  client->Model.Stop();
  RunUntil(*client, [&] { return client->Peer.State() == NetworkPeerState::Disabled; });
  client->Params.MaxConnections = 3;
  RunUntil(*client, [&] { return client->Peer.State() == NetworkPeerState::ReceiveConnectionData; });
  _http.AnswerWith.reset();
  RunUntil(*client, [&] { return client->IsConnected(); });
  EXPECT_NE(client->Auth.Token().Value(), old);
}

TEST_P(Session, MayBeStoppedByWhoeverHearsFromTheServer) {
  const auto client = Connect();
  const auto stop = [&](const ReceivedNetworkPeerPacket&) { client->Model.Stop(); };
  const Listener listener(client->Model.UserPeer.PacketReceived.OnCall, stop);
  const auto stopOnReply = [&](Awaiter<Reply> request) -> Awaiter<> {
    co_await std::move(request);
    client->Model.Stop();
  };
  const std::string uid = client->Model.Uid();
  const Awaiter<> first = stopOnReply(client->UserPeer()->Request(Bytes{1}));
  const Awaiter<> second = stopOnReply(client->UserPeer()->Request(Bytes{1}));
  _game.Push(uid, {1});
  _game.Push(uid, {2});
  RunUntil(*client, [&] { return first.IsCompleted() && second.IsCompleted(); });
  RunUntil(*client, [&] { return client->IsConnected(); });
  _game.Push(uid, {1});
  RunUntil(*client, [&] { return !client->IsConnected(); });
  RunUntil(*client, [&] { return client->IsConnected(); });
}

// 1,000 cuts at random moments, on a good network and on one that loses a third of all datagrams.
struct CutsCase {
  AddressFamily Family;
  bool IsBad;
};
struct NetworkFirst {
  explicit NetworkFirst(bool isBad) {
    if (isBad) Network.emplace(7);
  }
  std::optional<BadNetwork> Network;
};
class SessionCuts : NetworkFirst, public Online, public testing::WithParamInterface<CutsCase> {
 protected:
  SessionCuts() : NetworkFirst(GetParam().IsBad), Online(FamilyOrSkip(GetParam().Family)) {}

  static std::size_t CountOf(const char* folder) {
    return static_cast<std::size_t>(std::distance(std::filesystem::directory_iterator(folder), {}));
  }
  // How requests have ended, and how often.
  using Endings = std::map<std::string, int>;

  void Send(Client& client) {
    const auto peer = client.UserPeer();
    if (!peer) return;
    const std::string text = "echo " + std::to_string(_requests.size());
    ++_underWay;
    _requests.push_back(Follow(peer->Request(_encoder.Encode(TestMessage(text))), text,
                               client.IsConnected() ? _ofSession : _ofNoSession));
  }
  Awaiter<> Follow(Awaiter<Reply> request, std::string text, Endings& endings) {
    const Reply reply = co_await std::move(request);
    --_underWay;
    ++endings[reply.IsLeft()                       ? reply.AsLeft().AsString()
              : reply.AsRight().AsString() == text ? "reply"
                                                   : "another's reply"];
  }
  void Cut(Client& client) {
    const auto kind = _random() % 20;
    if (kind == 0) {
      _game.Restart();
    } else if (kind == 1) {
      client.Model.Stop();
    } else if (kind < 10) {
      _game.Cut();
    } else if (const auto peer = client.UserPeer()) {
      peer->DisconnectNow();
    }
  }

  std::mt19937 _random{3};
  MessageEncoder _encoder;
  std::vector<Awaiter<>> _requests;
  int _underWay = 0;
  Endings _ofSession, _ofNoSession;  // by whether the client was authorized when it sent them
};
INSTANTIATE_TEST_SUITE_P(Over, SessionCuts,
                         testing::Values(CutsCase{AddressFamily::IPv4, false}, CutsCase{AddressFamily::IPv6, true}),
                         [](const auto& test) { return test.param.IsBad ? "BadIPv6" : "GoodIPv4"; });

TEST_P(SessionCuts, EveryRequestEndsOnceAndTheSessionMendsItself) {
  const auto client = Start("phone");
  client->Params.EnetMinTimeout = 10;
  client->Params.EnetMaxTimeout = 30;
  GetToken(*client);
  const std::size_t threads = CountOf("/proc/self/task");
  const std::size_t files = CountOf("/proc/self/fd");
  client->Model.Start();
  RunUntil(*client, [&] { return client->Model.UserPeer.ConnectionData.has_value(); });
  client->Model.UserPeer.ConnectionData->StartRtt = 5;

  const auto sendUntil = [&](const std::function<bool()>& condition) {
    RunUntil(*client, [&] {
      if (condition()) return true;
      if (_random() % 4 == 0) Send(*client);
      return false;
    });
  };
  const auto sendForAWhile = [&] { sendUntil([&] { return _random() % 10 == 0; }); };
  for (int cut = 0; cut < 1000; ++cut) {
    // Each of these cuts comes after a reply, and meets an authorized session with a request under way.
    const int replies = _ofSession["reply"];
    sendUntil([&] { return _ofSession["reply"] > replies; });
    sendForAWhile();
    sendUntil([&] { return client->IsConnected(); });
    Send(*client);
    Cut(*client);
    sendUntil([&] { return !client->IsConnected(); });
    // Some more meet one that is being mended.
    if (cut % 10 == 0) {
      sendForAWhile();
      Cut(*client);
    }
  }
  RunUntil(*client, [&] { return client->IsConnected(); });
  // What was sent without a connection ends by its deadline.
  client->AnswersNow.Late = 3000;
  RunUntil(*client, [&] { return _underWay == 0; });

  using testing::AnyOf, testing::Each, testing::Key;
  EXPECT_THAT(_ofSession, Each(Key(AnyOf("reply", "disconnect", "timeout"))));
  EXPECT_GT(_ofSession["disconnect"], 500);
  // The server turns away what overtakes the authorization; the command queue waits for it, and sends nothing so early.
  EXPECT_THAT(_ofNoSession, Each(Key(AnyOf("reply", "disconnect", "timeout", "authorization_error"))));
  EXPECT_GT(_ofNoSession["authorization_error"], 0);
  std::cout << testing::PrintToString(std::pair(_ofSession, _ofNoSession)) << '\n';

  client->Model.Dispose();
  RunUntil(*client, [&] { return CountOf("/proc/self/task") == threads && CountOf("/proc/self/fd") <= files; });
}

}  // namespace
}  // namespace LocalServer
