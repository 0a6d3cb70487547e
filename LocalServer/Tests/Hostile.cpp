// What clients that mean harm can do to the others.
#include <arpa/inet.h>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>

#include "Engine/Tests/BytesInUse.h"
#include "LocalServer/Companion.h"
#include "LocalServer/Tests/Online.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"

namespace LocalServer {
namespace {

using namespace Framework;
using testing::ElementsAre;
using testing::IsEmpty;

// Connections to the game server without a client's manners.
class Lines {
 public:
  // Connecting only begins here: the handshakes go on in Frame(), so a test has to run until
  // Connected has risen.
  explicit Lines(const GameServer& game, std::size_t count = 1)
      : _host(CreateEnetHost(AddressFamily::IPv4, nullptr, count, 2)) {
    const ENetAddress address = ToEnetAddress(IpAddress::Loopback(AddressFamily::IPv4), game.Port());
    for (std::size_t i = 0; i < count; ++i) enet_host_connect(_host, &address, 2, 0);
  }
  // Destroying the host drops its connections without telling the server.
  ~Lines() { enet_host_destroy(_host); }
  // Two copies would destroy the same host twice.
  Lines(const Lines&) = delete;

  // Everything goes out on the first connection; any others stay silent.
  void Send(std::span<const std::uint8_t> packet) { SendReliable(_host->peers[0], 0, packet); }
  void Authorize(const std::string& uid, const std::string& token) {
    Send(_protocol.EncodeAuthorize(0, uid, uid, token).Bytes());
  }
  // The message holds the name of its type and nothing else, which is enough for handlers that
  // don't read further.
  void Request(std::string_view type) {
    BinaryWriteStream message;
    message.WriteString(type, GameServer::MaxTypeLength);
    Send(_protocol.EncodeRequest(0, message.ToArray()).Bytes());
  }
  void Frame() {
    ENetEvent event;
    // With a timeout of 0 it never waits: it sends what is queued and takes what has come, until
    // there is nothing more.
    while (enet_host_service(_host, &event, 0) > 0) {
      Connected += event.type == ENET_EVENT_TYPE_CONNECT;
      if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
      const auto packet = NetworkProtocol::TryDecodePacket({event.packet->data, event.packet->dataLength});
      // A request that comes from the server is a push. Anything else counts as an answer, even a
      // packet that can't be decoded.
      if (const auto* push = packet ? std::get_if<RequestProtocolPacket>(&*packet) : nullptr) {
        Pushed.emplace_back(push->Bytes.begin(), push->Bytes.end());
      } else {
        ++Answers;
      }
      // A received packet belongs to whoever took the event. The push was copied above, so its
      // bytes outlive it.
      enet_packet_destroy(event.packet);
    }
  }

  int Connected = 0, Answers = 0;
  std::vector<std::string> Pushed;

 private:
  ENetHost* _host;
  NetworkProtocol _protocol;
};

class Hostile : public Online {
 protected:
  // Server and lines take turns on one thread, so nothing moves unless this loop runs. After 20
  // seconds it throws, and a condition that never comes true can't hang the tests.
  void RunUntil(std::initializer_list<Lines*> lines, const std::function<bool()>& condition) {
    for (const auto start = std::chrono::steady_clock::now(); !condition();) {
      if (std::chrono::steady_clock::now() - start > std::chrono::seconds(20)) throw std::runtime_error("no end");
      _game.Serve();
      for (Lines* line : lines) line->Frame();
    }
  }
  // The whole way in, with a token from the web server first and then the game connection, so it
  // fails if either is blocked.
  void ExpectThatAClientGetsIn() {
    const auto client = Start("phone");
    GetToken(*client);
    client->Model.Start();
    // The RunUntil() above hides the one of the base class, which has to be named.
    Online::RunUntil(*client, [&] { return client->IsConnected(); });
  }
};

TEST_F(Hostile, OneConnectionIsOnePlayerAndHearsNothingThatIsForAnother) {
  std::vector<std::string> gone;
  const Listener leaves(_game.Disconnected, [&](const std::string& uid) { gone.push_back(uid); });
  for (const char* uid : {"ann", "bob"}) _game.Grant(uid, uid);
  Lines line(_game);
  RunUntil({&line}, [&] { return line.Connected == 1; });
  line.Authorize("ann", "ann");
  // Signing in again as the same player is answered, but mustn't count as leaving.
  line.Authorize("ann", "ann");
  RunUntil({&line}, [&] { return line.Answers == 2; });
  EXPECT_THAT(gone, IsEmpty());
  // Another player on the same connection replaces the first: ann leaves, and a push to her finds
  // nobody.
  line.Authorize("bob", "bob");
  RunUntil({&line}, [&] { return line.Answers == 3; });
  EXPECT_THAT(gone, ElementsAre("ann"));
  EXPECT_FALSE(_game.Push("ann", {'a'}));
  EXPECT_TRUE(_game.Push("bob", {'b'}));
  RunUntil({&line}, [&] { return !line.Pushed.empty(); });
  EXPECT_THAT(line.Pushed, ElementsAre("b"));
}

TEST_F(Hostile, ConnectionsThatNeverSignInKeepNobodyOut) {
  Lines idle(_game, 300);
  // These are connected but never authorize, and stay so while the client below gets in.
  RunUntil({&idle}, [&] { return idle.Connected > 100; });
  ExpectThatAClientGetsIn();
}

TEST_F(Hostile, HalfOpenWebCallsKeepNobodyOut) {
  std::vector<int> calls;
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(_http.Port());
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  for (int i = 0; i < 300; ++i) {
    calls.push_back(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
    ASSERT_EQ(connect(calls.back(), reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    // The request breaks off within its first line, so the server can only wait for more.
    // MSG_NOSIGNAL turns a closed connection into an error instead of a signal that would end the
    // tests.
    ASSERT_EQ(send(calls.back(), "POST /guest", 11, MSG_NOSIGNAL), 11);
    _http.Serve();
  }
  char byte;
  // A result of 0 means that the server has closed the call; one still open would give -1, as
  // there is nothing to read.
  EXPECT_EQ(recv(calls.front(), &byte, 1, MSG_DONTWAIT), 0) << "the oldest holds its place until its time is up";
  ExpectThatAClientGetsIn();
  for (const int call : calls) close(call);
}

TEST_F(Hostile, AWebPageMakesNoAccounts) {
  const auto client = Start("phone");
  const auto send = [&](const std::vector<std::pair<std::string, std::string>>& headers) {
    const Engine::WebRequest request{
        .Method = "POST", .Url = _http.Url() + "/guest?device_id=page", .Headers = headers};
    return Wait(*client, _web.Send(request)).Code;
  };
  // A browser adds the Origin header to a page's POST by itself. With it the call gets no status
  // at all and makes no account; the same call without it succeeds.
  EXPECT_EQ(send({{"Origin", "https://page.example"}}), 0);
  EXPECT_THAT(_accounts.Uids(), IsEmpty());
  EXPECT_EQ(send({}), 200);
}

TEST_F(Hostile, AFloodOfMessagesLetsOthersHaveTheirTurn) {
  using namespace std::chrono_literals;
  int floods = 0;
  // The handler below needs the other line, which can only be made once the server exists, so it
  // gets a pointer that is filled in later.
  Lines* waiting = nullptr;
  GameServer game(
      [&](const std::string& uid, const std::string&, BinaryReadStream&) {
        // At this pace 3000 messages keep the server busy for at least 0.3 seconds, long enough
        // for the other's message to arrive among them.
        if (uid == "ann") std::this_thread::sleep_for(100us);
        // The other's message comes while the server is busy with these.
        if (uid == "ann" && ++floods == 1) {
          waiting->Request("one");
          waiting->Frame();
        }
        return Reply(Right(StringValue("ok")));
      },
      AddressFamily::IPv4);
  for (const char* uid : {"ann", "bob"}) game.Grant(uid, uid);
  Lines flood(game), other(game);
  waiting = &other;
  const auto runUntil = [&](const std::function<bool()>& condition) {
    // The loop ends after a number of frames without an error; it is the expectations after it
    // that notice.
    for (int frame = 0; frame < 1'000'000 && !condition(); ++frame) {
      game.Serve();
      flood.Frame();
      other.Frame();
    }
  };
  runUntil([&] { return flood.Connected + other.Connected == 2; });
  flood.Authorize("ann", "ann");
  other.Authorize("bob", "bob");
  runUntil([&] { return flood.Answers == 1 && other.Answers == 1; });
  for (int i = 0; i < 3000; ++i) flood.Request("flood");
  flood.Frame();
  runUntil([&] { return other.Answers == 2; });
  // 50 at most fit into a turn.
  EXPECT_GT(floods, 0);
  // The other's answer must come before a third of the flood has been handled.
  EXPECT_LT(floods, 1000);
  // The 3000 messages and the sign-in: the flood has to wait, but none of it is lost.
  runUntil([&] { return flood.Answers == 3001; });
  EXPECT_EQ(floods, 3000);
}

TEST_F(Hostile, GuestsWithoutEndAreStoppedForAMinuteAndRewriteNobodysFile) {
  const auto signIn = [this](int guest) {
    return _accounts.Handle({"POST", "/guest", {{"device_id", std::to_string(guest)}}, ""}).Status;
  };
  constexpr int most = AccountService::MostNewInMinute;
  for (int guest = 0; guest < most; ++guest) EXPECT_EQ(signIn(guest), 200);
  EXPECT_EQ(signIn(most), 429);
  // Guest 0 already has an account, so the limit on new ones doesn't stop him.
  EXPECT_EQ(signIn(0), 200);

  _now.Set(60'000);
  // With the folder emptied, only what is written from now on shows up. One file means that a new
  // guest doesn't rewrite the others', and its number that the refused attempt used none up.
  _serverFiles.RemoveAll();
  std::filesystem::create_directory(_serverFolder);
  EXPECT_EQ(signIn(most), 200);
  EXPECT_THAT(_vault.Names(""), ElementsAre(fmt::format("player{}.account", most + 1)));
}

struct HostileGuests : testing::Test {
  // The folder comes first, because the services are built in it and have to be destroyed before
  // it.
  Engine::TemporaryFolder Folder;
  LocalServices Services{Folder, {.Seed = 5, .StartAt = "board"}};
};

TEST_F(HostileGuests, CostNoMemoryOnceTheyHaveLeftAndFindTheirGameAgain) {
  const auto visit = [this](int guests, const std::string& name) {
    for (int i = 0; i < guests; ++i) {
      Companion guest(Services, name + std::to_string(i));
      if (guest.User().Name().Value() != name) {
        EXPECT_TRUE(guest.Send(Zendrik::Shared::SetUserNameRequest(name)).IsRight());
      }
      guest.Leave();
      Services.Serve();
    }
  };
  // A first round of guests fills whatever the server keeps anyway, so that only what the second
  // one leaves behind is measured.
  visit(40, "Ann");
  const std::size_t before = Engine::BytesInUse();
  visit(40, "Bob");
  // The bound is 16,000,000 bytes, or 400,000 for each of the 40 guests.
  EXPECT_LT(Engine::BytesInUse(), before + 40 * 400'000);
  // The first guest left long ago, and the name has to be there when the game is opened again.
  EXPECT_EQ(Companion(Services, "Ann0").User().Name().Value(), "Ann");
}

TEST_F(HostileGuests, FillNoFileWithPlacesAndTexts) {
  using namespace Zendrik::Shared;
  Companion guest(Services, "guest");
  const std::string longText(100'000, 'a');
  EXPECT_TRUE(guest.Send(AddVisitedBiomeRequest("desert")).IsRight());
  for (const std::string& place : {std::string("atlantis"), std::string(), longText}) {
    EXPECT_TRUE(guest.Send(AddVisitedBiomeRequest(place)).IsLeft());
  }
  EXPECT_TRUE(guest.Send(SetLanguageRequest(longText)).IsLeft());
  EXPECT_TRUE(guest.Send(SetPlatformRequest(longText)).IsLeft());
  EXPECT_TRUE(guest.Send(SetFirstVersionRequest(longText)).IsLeft());
  EXPECT_TRUE(guest.Send(RegisterFCMTokenRequest(longText)).IsLeft());
  // One is the desert; the other was there before it. None of the refused places was added.
  EXPECT_EQ(guest.AtServer().State().BiomesVisited().Count(), 2);
}

TEST_F(HostileGuests, FillNoDiskWithAnalytics) {
  const auto send = [this](const std::string& line) {
    EXPECT_EQ(Services.Web.Handle({"POST", "/analytics", {}, line})->Status, 200);
  };
  const std::filesystem::path file = Folder / WebService::AnalyticsFile;
  for (const std::string line : {"first", "second"}) {
    send(line);
    // Stretching the file to its limit saves writing that much. The next row then has to start a
    // new file.
    std::filesystem::resize_file(file, WebService::MaxAnalytics);
    send(line);
    EXPECT_EQ(Engine::ReadWholeFile(file), line + "\n");
    // The full file is kept under the old name. In the second round it replaces the one before, so
    // there are never more than these two.
    EXPECT_EQ(std::filesystem::file_size(Folder / WebService::OldAnalyticsFile), WebService::MaxAnalytics);
  }
}

TEST_F(HostileGuests, ReadNobodysAnalyticsAndAFullDiskLeavesNoHalfRow) {
  const auto send = [this](const std::string& line) {
    return Services.Web.Handle({"POST", "/analytics", {}, line})->Status;
  };
  const std::filesystem::path file = Folder / WebService::AnalyticsFile;
  EXPECT_EQ(send("first"), 200);
  using std::filesystem::perms;
  EXPECT_EQ(std::filesystem::status(file).permissions(), perms::owner_read | perms::owner_write);

  // No file can grow beyond ten bytes, so only half of the second row fits.
  rlimit before;
  getrlimit(RLIMIT_FSIZE, &before);
  // Writing beyond the limit raises this signal, which would end the process. When it is ignored,
  // the write fails with an error instead.
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  // The hard limit stays as it is, since an ordinary process couldn't raise it again afterwards.
  const rlimit tight{.rlim_cur = 10, .rlim_max = before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &tight);
  // "first" and its line end take 6 bytes, so 4 of the 7 that this row needs still fit.
  const int status = send("second");
  // The limit holds for the whole process, so it is lifted before anything else is written.
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, handler);
  EXPECT_EQ(status, 500);

  EXPECT_EQ(send("third"), 200);
  // The four bytes have to be gone again, or "third" would continue a broken row.
  EXPECT_EQ(Engine::ReadWholeFile(file), "first\nthird\n");
}

}  // namespace
}  // namespace LocalServer
