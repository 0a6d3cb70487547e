// local-server as a process of its own.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Engine/Web/WebRequests.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalServer/GameServer.h"
#include "LocalServer/Tests/Process.h"
#include "LocalServer/Vault.h"
#include "LocalServer/WebService.h"
#include "Orvane.Framework/Tests/Families.h"
#include "Orvane.Framework/Time/Now.h"

namespace LocalServer {
namespace {

using Json = nlohmann::json;
using testing::HasSubstr;

// Runs the real local-server program as a child process and talks to it over HTTP and signals.
// Start launches it on the data folder of the test, Fetch sends one request and turns the outcome
// into a string, and Entry reads the first version in the configuration. Servers started one after
// another in a test share that folder, so a later one finds what an earlier one left. A server is
// killed when its ServerProcess goes out of scope, which has to happen before the next can have
// the folder.
class Program : public testing::Test {
 protected:
  // The defaults go in front, so a test that passes its own --port relies on the later one
  // counting. The numbered name keeps the output of one server from truncating that of another.
  // The braces build the result in place, since a Process can't be copied.
  ServerProcess Start(std::vector<std::string> arguments = {}) {
    arguments.insert(arguments.begin(), {"--data", _data.Folder(), "--port", "0"});
    return {_folder / fmt::format("output{}", ++_started), arguments};
  }
  // The body, or what went wrong.
  static std::string Fetch(const std::string& url, const std::optional<std::string>& posted = std::nullopt) {
    Engine::FrameLoop loop;
    Engine::WebRequests web;
    const auto sent = web.Send({.Method = posted ? "POST" : "GET", .Url = url, .Body = posted.value_or("")});
    // The request gets on because the condition itself steps the loop; a plain sleep would leave
    // it waiting until the 90 seconds are over.
    WaitUntil("it answers", [&] {
      loop.Step(std::chrono::milliseconds(1));
      return sent.IsCompleted();
    });
    const Engine::WebResponse response = sent.GetResult();
    // Code 0 stands for a request that got no complete answer. Failures become text too, so a test
    // can compare one string: 404 gives "status 404".
    return response.Code == 200 ? response.Body
           : response.Code == 0 ? "no answer"
                                : fmt::format("status {}", response.Code);
  }
  // Asks the server anew at each call, so it can be polled for a change. Where Fetch failed, its
  // text isn't JSON and the parser throws.
  static Json Entry(const ServerProcess& server) {
    return Json::parse(Fetch(server.Url + "/config.json"))["versions"][0];
  }

  // Declared before _data, which lies inside it, so it is made first and removed last.
  Engine::TemporaryFolder _folder;
  const Engine::Files _data{_folder / "data"};
  int _started = 0;
};

TEST_F(Program, ItsConfigurationLeadsToAllThatTheClientFetches) {
  std::string told;
  // IPv4 comes first, so it has been tested by the time a machine without IPv6 skips the rest.
  // Both rounds use one data folder.
  for (const bool isIPv6 : {false, true}) {
    if (isIPv6 && !HasLoopback(Framework::AddressFamily::IPv6)) GTEST_SKIP() << "This machine has no IPv6.";
    const ServerProcess server = isIPv6 ? Start({"--ipv6"}) : Start();
    ASSERT_THAT(server.Url, testing::StartsWith(isIPv6 ? "http://[::1]:" : "http://127.0.0.1:"));
    const Json entry = Entry(server);
    EXPECT_EQ(entry["version"], 1);
    EXPECT_EQ(entry["technical_works"]["enable"], false);

    const Json accounts = entry["server_addresses"][0];
    EXPECT_EQ(Fetch(fmt::format("{}:{}/healthz", accounts["address"].get<std::string>(), accounts["port"].get<int>())),
              "ok");
    // The pattern arrives at run time and takes the version as its argument, hence fmt::runtime.
    // One version higher must not be found.
    const std::string pattern = entry["metadata_url_patterns"][0];
    const int version = entry["metadata_version"];
    const auto file = Zendrik::LocalGame::ConfigurationFile();
    EXPECT_EQ(Fetch(fmt::format(fmt::runtime(pattern), version)), std::string(file.begin(), file.end()));
    EXPECT_EQ(Fetch(fmt::format(fmt::runtime(pattern), version + 1)), "status 404");
    Fetch(server.Url + "/analytics", isIPv6 ? "second,6\n" : "first,4");
    // A row gets a line end if it lacks one, and no second if it has it. The second server
    // appends, so the file then holds "first,4\nsecond,6\n".
    EXPECT_EQ(_data.Read("Analytics.csv"), told += isIPv6 ? "second,6\n" : "first,4\n");
  }
}

TEST_F(Program, KeepsAnalyticsFromOthersOnTheMachine) {
  // A full file of an older version, which everybody could read. It is renamed before the first row is written.
  using std::filesystem::perms;
  const std::filesystem::path file = _data.Path(WebService::AnalyticsFile);
  _data.Write(WebService::AnalyticsFile, "");
  std::filesystem::resize_file(file, WebService::MaxAnalytics);
  std::filesystem::permissions(file, perms::owner_read | perms::owner_write | perms::others_read);
  const ServerProcess server = Start();
  // An empty string here means status 200 with an empty body, as any other status would give text.
  EXPECT_EQ(Fetch(server.Url + "/analytics", "first,4"), "");
  for (const char* name : {WebService::AnalyticsFile, WebService::OldAnalyticsFile}) {
    EXPECT_EQ(std::filesystem::status(_data.Path(name)).permissions(), perms::owner_read | perms::owner_write) << name;
  }

  // A link that leads nowhere can't be opened.
  std::filesystem::remove(file);
  // The folder "nowhere" is missing as well, so the file can't be created through the link either.
  std::filesystem::create_symlink(_folder / "nowhere" / "file", file);
  EXPECT_EQ(Fetch(server.Url + "/analytics", "second,4"), "status 500");
  EXPECT_EQ(server.Output().find("error:"), std::string::npos);
}

TEST_F(Program, AnnouncesMaintenanceAndMisbehavesWhenAsked) {
  {
    // The braces end this server before the next ones start on the same folder. Those are
    // temporaries, which live just until the end of their own statement.
    const ServerProcess server = Start({"--maintenance-in", "600", "--client-version", "2"});
    const auto secondsLeft = [&] {
      // Both times are in milliseconds: a start 600,000 ahead gives 600 seconds.
      return (Entry(server)["technical_works"]["start_ts"].get<double>() - Framework::RealNow().Get()) / 1000;
    };
    EXPECT_EQ(Entry(server)["version"], 2);
    EXPECT_NEAR(secondsLeft(), 600, 60);
    server.Signal(SIGUSR1);
    // A signal is handled some time after it is sent, so the effect is polled for.
    WaitUntil("maintenance begins", [&] { return secondsLeft() <= 0; });
    server.Signal(SIGUSR2);
    WaitUntil("it is called off", [&] { return Entry(server)["technical_works"]["enable"] == false; });
  }
  EXPECT_EQ(Fetch(Start({"--web-status", "503"}).Url + "/healthz"), "status 503");
  EXPECT_EQ(Fetch(Start({"--web-half"}).Url + "/config.json"), "no answer");
  // 65536 is one above the highest port. The program ends, which also lets Start return, with an
  // empty Url.
  EXPECT_THAT(Start({"--port", "65536"}).Output(), HasSubstr("[OPTION]"));
}

TEST_F(Program, SaysWhichOfItsPortsIsTaken) {
  // Now and then somebody else has the port before it.
  for (int attempt = 0; attempt < 20; ++attempt) {
    // The server needs the port it is given and the next one. If this one holds 40001, the server
    // is given 40000 and must name 40001 as taken. If it names 40000, somebody else has that, and
    // another pair is tried.
    const GameServer other({}, Framework::AddressFamily::IPv4);
    const std::string output = Start({"--port", std::to_string(other.Port() - 1)}).Output();
    if (output.find(fmt::format("can't listen on port {}", other.Port() - 1)) != std::string::npos) continue;
    EXPECT_THAT(output, HasSubstr(fmt::format("can't listen on port {}", other.Port())));
    return;
  }
  FAIL() << "no two ports in a row";
}

TEST_F(Program, HasItsFolderToItselfUntilWhoeverStartedItIsKilled) {
  Process client(_folder / "client", [&] {
    // Taken before the fork, as the child would get its own number. The server is a grandchild of
    // the test, and the kernel's signal on a parent's death isn't inherited through fork, so it
    // has to watch --parent itself.
    const std::string parent = std::to_string(getpid());
    if (fork() == 0) ExecuteServer({"--data", _data.Folder(), "--port", "0", "--parent", parent});
    pause();
  });
  WaitUntil("the server listens", [&] { return client.Output().starts_with("http"); });
  EXPECT_THAT(Start().Output(), testing::AllOf(HasSubstr("Another game is using"), HasSubstr("Close that one first")));
  ASSERT_TRUE(client.Kill());
  // Kill waits for the client but not for the server, which notices a little later. Until then
  // each new server ends with an empty Url.
  WaitUntil("the folder is free", [&] { return !Start().Url.empty(); });
}

TEST_F(Program, PutsAsideAccountsOfAnotherShapeAndGivesTheirPlayersToNobody) {
  for (const char* accounts : {"[", "[]", R"({"player1":5})", R"({"player1":{}})",
                               R"({"player1":{"device":"","tokens":[],"bindings":{"facebook":5}}})"}) {
    // Every round needs a fresh folder, or the numbers of the players would go on from the last
    // one.
    _data.RemoveAll();
    _data.Write("player1.player", "somebody's");
    Vault(_data).Write({{"Accounts.json", accounts}});
    const ServerProcess server(_folder / "output", {"--data", _data.Folder(), "--port", "0"});
    // The empty body, unlike none, makes this a POST. The new guest must become player2, because
    // the file player1.player shows that the first number belongs to somebody.
    ASSERT_THAT(Fetch(server.Url + "/guest?device_id=phone", ""), HasSubstr("token")) << accounts;
    EXPECT_THAT(*_data.Read("Accounts.json.damaged"), testing::StartsWith(accounts));
    EXPECT_TRUE(_data.Has("player2.account"));
    EXPECT_FALSE(_data.Has("player1.account"));
  }
}

}  // namespace
}  // namespace LocalServer
