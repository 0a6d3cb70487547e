// The lobby and the session as their tables have them, with the services of this wing, against servers on real sockets.

#include "Zendrik.Scripts/Session/Lobby/Lobby.h"

#include <gmock/gmock.h>

#include <deque>
#include <thread>

#include "Engine/Tests/TemporaryFolder.h"
#include "LocalServer/AccountService.h"
#include "LocalServer/GameServer.h"
#include "LocalServer/Vault.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Tests/FakeServer.h"
#include "Zendrik.Scripts/Session/Tests/LobbyClient.h"
#include "Zendrik.Scripts/Session/Time/TimeModel.h"
#include "Zendrik.Scripts/Start/Installers/LobbyInstaller.cpp"
#include "Zendrik.Scripts/Start/Installers/SessionInstaller.cpp"

namespace Zendrik::Game {
namespace {

// The real tables also name what lies in the wings above, which this program lacks: those rows install nothing.
struct WingsAbove : testing::Environment {
  // GoogleTest calls this before the first test, when the static registrations are done. A row
  // whose name is known neither as a class nor as a group gets an empty group, so the tables can
  // be installed whole.
  void SetUp() override {
    for (const BaseInstaller* installer : BaseInstaller::Registered()) {
      for (const Engine::ServiceRow& row : installer->Rows()) {
        if (Engine::ServiceClass::Find(row.Name) || Engine::ServiceGroup::Find(row.Name)) continue;
        Rows.emplace_back(row.Name, [](Engine::ScopeBuilder&) {});
      }
    }
  }

  // A deque that grows at its end leaves its elements where they are, so the groups already made
  // keep their addresses.
  std::deque<Engine::ServiceGroup> Rows;
};
// The variable exists for its initializer: GoogleTest must know the environment before the tests
// are run, and it takes ownership of it.
[[maybe_unused]] const testing::Environment* const wingsAbove = testing::AddGlobalTestEnvironment(new WingsAbove);

using namespace Framework;
using testing::ElementsAre;
using testing::IsEmpty;

// The action work has no requirement and adds 5 to supply. The action afk_stash_reward takes 1
// from stash and is allowed while stash is above 0; by the same reading reset_heisted asks for 1 <
// 0, which can't hold.
constexpr const char* LobbyConfiguration = R"({
  "counters": {"supply": "default", "stash": "default", "tutorial_end_ts": "default", "energy": "default"},
  "stats": {"power": {"formula": 1}},
  "actions": {
    "work": {"requirement": [], "price": [], "reward": {"counter": ["supply", 5]}},
    "reset_heisted": {"requirement": {"amount": ["less", 1, 0]}, "price": [], "reward": []},
    "afk_stash_reward": {"requirement": {"amount": ["less", 0, "stash"]}, "price": {"counter": ["stash", 1]}, "reward": []}
  }
})";

// A base rather than a member: bases are built in the order of their list and before the members,
// so the folder exists when LobbyClient gets its path, and is removed after the client is gone.
struct LobbyFolder {
  Engine::TemporaryFolder Folder;
};

struct Lobby : testing::Test, LobbyFolder, LobbyClient {
  Lobby() : LobbyClient(Folder) {
    Stored.SetCounter("supply", 7);
    Server.State = Stored.User.WriteValue();
  }

  void Open() {
    LobbyClient::Open(Web.Url(), std::make_shared<Shared::TestConfiguration>(LobbyConfiguration));
    Frame();
  }
  // Being ready is not enough: requests sent while loading may still wait for their answers, so
  // the queue of commands is emptied too. A second call opens the game anew, as a reload would.
  void Play() {
    Open();
    RunUntil([&] { return IsReady(); });
    Settle();
  }
  // Servers and client take turns within a frame, so a test that waits for an answer has to keep
  // running frames. Each is 10 ms long for the client but sleeps only 0.2 ms of real time, in
  // which the sockets can deliver.
  void Frame() {
    GameServer.Serve();
    Web.Serve();
    Step(std::chrono::milliseconds(10), 10);
    std::this_thread::sleep_for(std::chrono::microseconds(200));
  }
  // The condition is asked before each frame, so one that already holds costs none. After 20
  // seconds of real time the exception fails the test instead of letting it hang.
  void RunUntil(const std::function<bool()>& condition) {
    for (const auto start = std::chrono::steady_clock::now(); !condition(); Frame()) {
      if (std::chrono::steady_clock::now() - start > std::chrono::seconds(20)) throw std::runtime_error("no end");
    }
  }
  void Settle() {
    RunUntil([&] { return Scope->Resolve<CommandManagerModel>().Count() == 0; });
  }

  // ASSERT_TRUE returns from the function it stands in and so needs one that returns void; a
  // failure here ends Work, not the test that called it.
  void Work() { ASSERT_TRUE(User().Metadata().Actions.Get("work").Make(User()).IsRight()); }
  // What the server has run since the last call.
  std::vector<std::string> TakeRun() {
    std::vector<std::string> names;
    for (const auto& message : std::exchange(Server.Run, {})) {
      // Actions share one message type, so they are listed by their id; other messages go by their
      // type.
      const auto* action = dynamic_cast<const Shared::ActionMakeRequest*>(message.get());
      names.emplace_back(action ? action->Action.Value()->Id() : message->Type());
    }
    return names;
  }
  Shared::TestPlayer Stored{LobbyConfiguration, 1'000'000};
  FakeServer Server{Stored.Configuration};
  // Type of the request whose next answer is lost. It is cleared when that happens, so the
  // repeated request gets through.
  std::string LosesAnswerTo;
  LocalServer::GameServer GameServer{[this](const std::string&, const std::string& type, BinaryReadStream& fields) {
                                       // The request is run first and its answer replaced
                                       // afterwards, so the server has already done the work when
                                       // the client hears of a timeout.
                                       const Reply reply = Server.Handle(type, fields);
                                       if (type != LosesAnswerTo) return reply;
                                       LosesAnswerTo.clear();
                                       return Refusal("timeout");
                                     },
                                     AddressFamily::IPv4};
  // From here on each service refers to one declared above it: files to the folder, vault to the
  // files, accounts to the vault and the game server, web to the accounts. Keep this order.
  Engine::TemporaryFolder ServerFolder;
  Engine::Files ServerFiles{ServerFolder};
  LocalServer::Vault Vault{ServerFiles};
  Framework::RealNow Now;
  // The token is granted on the game server before the address is returned, so a client that
  // connects with it is already known there.
  LocalServer::AccountService Accounts{Vault, Now, [this](const std::string& uid, const std::string& token) {
                                         GameServer.Grant(uid, token);
                                         return LocalServer::AccountService::GameAddress{"localhost",
                                                                                         GameServer.Port()};
                                       }};
  LocalServer::HttpServer Web{[this](const LocalServer::HttpRequest& request) { return Accounts.Handle(request); }};
};

TEST_F(Lobby, LoadsThePlayerAndLosesNoActionToACutLineOrAReload) {
  LosesAnswerTo = "get_user_data_request";
  Play();
  EXPECT_EQ(Server.Duplicates, 1);
  // The first loading request is there twice, as its answer was lost and the client asked again.
  EXPECT_THAT(TakeRun(),
              ElementsAre("get_user_data_request", "get_user_data_request", "set_platform_request",
                          "set_first_version_request", "set_language_request", "register_fcm_token_request"));
  EXPECT_EQ(User().GetCounter("supply").Amount(), 7);
  EXPECT_TRUE(Root.Resolve<AppClientInfo>().ServerCheatsEnabled);
  // The player's time follows the stored 1'000'000, not the device's clock; a minute is left for
  // what passes while loading.
  EXPECT_NEAR(Scope->Resolve<TimeModel>().UserNow().Get(), 1'000'000, 60'000);
  EXPECT_NEAR(User().Time().Now(), 1'000'000, 60'000);

  // The action is made while the line is cut, and then the answer to the reconnection is lost as
  // well. In the end the server has run each of the two just once, the action first.
  LosesAnswerTo = "soft_reconnected_request";
  GameServer.Cut();
  Work();
  RunUntil([&] { return Server.Duplicates == 2; });
  Settle();
  EXPECT_THAT(TakeRun(), ElementsAre("work", "soft_reconnected_request"));

  // No Settle here: both actions are still under way when the game is opened anew, and they have
  // to reach the server before the player is loaded.
  Work();
  Work();
  Play();
  EXPECT_THAT(TakeRun(),
              ElementsAre("work", "work", "get_user_data_request", "set_platform_request", "set_first_version_request",
                          "set_language_request", "register_fcm_token_request"));
  EXPECT_THAT(Errors, IsEmpty());
}

// Reload only counts, so the test opens the game itself after each round. The first refusal asks
// for a reload, a second one in a row does not, and a round without refusal makes the next refusal
// count again: 1, 0, 0, 1.
TEST_F(Lobby, ARefusedActionLoadsTheGameAnewButNotInACircle) {
  Play();
  const auto workAndReload = [&](const char* refuses) {
    Server.Refuses = refuses;
    Work();
    Settle();
    Play();
    return std::exchange(Reloads, 0);
  };
  EXPECT_EQ(workAndReload("work"), 1);
  // The refused work is not in the loaded state; with it supply would be 7 + 5 = 12.
  EXPECT_EQ(User().GetCounter("supply").Amount(), 7);
  EXPECT_EQ(workAndReload("work"), 0);
  EXPECT_EQ(workAndReload(""), 0);
  EXPECT_EQ(workAndReload("work"), 1);
}

// Three commands are left waiting, one of them is refused after the reload, and the other two must
// still be run. A refused decision passes without an error in the log, while refused mail and work
// are each logged.
TEST_F(Lobby, OfWhatWasLeftFromBeforeOnlyWhatTheClientHasDoneMayNotBeRefused) {
  std::vector<std::string> logged;
  const Listener log(Engine::Log::Written(), [&](const Engine::LogEntry& entry) {
    if (entry.Kind == Engine::LogKind::Error) logged.push_back(entry.Text);
  });
  for (const char* refused : {"pvp_decision_request", "collect_mail_request", "work"}) {
    Play();
    // Resolved anew in each round, because Play has opened another scope.
    auto& commands = Scope->Resolve<CommandManagerModel>();
    commands.Send<Shared::PvpDecisionRequest>(Shared::PvpDecisionDescription::Enum().Greet);
    commands.Send<Shared::CollectMailRequest>(1, 0);
    Work();
    Server.Refuses = refused;
    TakeRun();
    Play();
    std::vector<std::string> run = TakeRun();
    // Of the three commands left two are accepted, and they come before the requests of the new
    // loading.
    run.resize(2);
    EXPECT_THAT(run, testing::Not(testing::Contains(refused)));
  }
  const auto refusalOf = [](const char* what) {
    return testing::AllOf(testing::HasSubstr("left from before"), testing::HasSubstr(what));
  };
  EXPECT_THAT(logged, ElementsAre(refusalOf("mail_id"), refusalOf("work")));
}

TEST_F(Lobby, AStateThatCannotBeReadOpensNoSession) {
  Server.State = StringValue("<html>");
  // Open and not Play, since the game never gets ready and Play would run into its time limit.
  Open();
  RunUntil([&] { return !Errors.empty(); });
  // One more frame, so that a second error would show up as well.
  Frame();
  EXPECT_THAT(Errors, ElementsAre(LoadingExceptionParameters("The player's state can't be read").ToString()));
  EXPECT_FALSE(Scope->Resolve<SessionLifetimeScopeService>().LifetimeScope);
}

TEST_F(Lobby, TheSessionWatchesActionsAbsenceMaintenanceAndTheLog) {
  Play();
  TakeRun();
  User().GetCounter("stash").SetAmount(2);
  // The session collects the stash by itself, one unit a second: 2, 1, 0. The tolerance of 0.05
  // seconds is five frames.
  for (const int left : {1, 0}) {
    const double begin = Engine::Time::Now();
    RunUntil([&] { return User().GetCounter("stash").Amount() == left; });
    EXPECT_NEAR(Engine::Time::Now() - begin, 1, 0.05);
  }
  Settle();
  EXPECT_THAT(TakeRun(), ElementsAre("afk_stash_reward", "afk_stash_reward"));

  // Late is in milliseconds. An absence of 50 seconds is let pass and one of 61 asks for a reload;
  // Reloads is not reset between the two.
  for (const auto& [seconds, reloads] : {std::pair(50, 0), {61, 1}}) {
    Application.SetFocus(false);
    Clock->Late += seconds * 1000;
    Application.SetFocus(true);
    EXPECT_EQ(Reloads, reloads);
  }

  // An error in the log is not shown to the player, an exception is.
  Engine::Log::Error("only an error");
  Engine::Log::Exception(std::make_exception_ptr(Error("stray")));
  EXPECT_THAT(std::exchange(Errors, {}), ElementsAre(testing::StartsWith("SystemExceptionParameters")));

  // With 600'000 ms left until the restart nothing is reported. Once the clock has gained 300'000
  // no more than half of that remains, and the works are announced.
  const std::int64_t restart = User().Time().Now() + 600'000;
  Scope->Resolve<Shared::ClientEvents>().RestartTsChanged.Handler.Raise(restart);
  Frame();
  EXPECT_THAT(Errors, IsEmpty());
  Clock->Late += 300'000;
  Frame();
  EXPECT_THAT(Errors,
              ElementsAre(TechnicalWorksExceptionParameters("Technical works started", "", restart, 0).ToString()));
}

}  // namespace
}  // namespace Zendrik::Game
