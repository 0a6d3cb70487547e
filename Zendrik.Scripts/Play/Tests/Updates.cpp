// The server gets another configuration, under a client that plays or over one that was killed.
#include <fmt/format.h>

#include <filesystem>

#include "Engine/Log/Log.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalServer/Companion.h"
#include "Orvane.Framework/Network.Client/EnetSockets.h"
#include "Orvane.Framework/Streams/GZip.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"
#include "Orvane.Local.Shared/Messages/PurchaseMessages.h"
#include "Orvane.Local.Shared/Messages/SessionMessages.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Purchases/StoreInfo.h"
#include "Orvane.Local.Shared/Serialization/ConfigurationSources.h"
#include "Orvane.Local.Shared/Serialization/JsonCompiler.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/Bot/Referee.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {
namespace {

// The game's own, behind this source.
Framework::Bytes ConfigurationBehind(const std::string& source) {
  using namespace Shared::Serialization;
  std::vector<ConfigurationSource> sources{{"Test", source}};
  for (const auto& file : std::filesystem::directory_iterator("Content/Configuration")) {
    if (file.path().extension() == ".json")
      sources.push_back({file.path().filename(), Engine::ReadWholeFile(file.path())});
  }
  return Framework::CompressGZip(CompileJson<Shared::Metadata>(JoinSources(sources)));
}
// On the wire an action is its place, so that each "wave" of the first would be a "cheer" of the second.
Framework::Bytes ConfigurationWith(const std::string& actions) {
  return ConfigurationBehind(R"({"actions": {)" + actions + "}}");
}
// For example, Gives("nod", 10) yields "nod": {"requirement": [], "price": [], "reward":
// {"counter": ["supply", 10]}}, an action that costs nothing. The doubled braces are how fmt
// writes single ones.
std::string Gives(const char* id, int supplies) {
  return fmt::format(R"("{}": {{"requirement": [], "price": [], "reward": {{"counter": ["supply", {}]}}}})", id,
                     supplies);
}

// Starts each test on a server with the first configuration. NodWaveNod leaves three actions
// waiting in the client, a test then replaces the server, and ExpectTwoNods checks what became of
// them. NodWaveNod has to come first, as it notes the supplies that ExpectTwoNods counts from.
class Updates : public GameTest {
 protected:
  Updates() { ReplaceServer(_first); }

  // While nothing reaches the server.
  void NodWaveNod() {
    WaitForServer();
    _supplies = ServerUser().GetCounter("supply").Amount();
    // Swallows what the client sends, and stays in place on return, so that the server can be
    // replaced before the three actions get there.
    Framework::DatagramInterceptor = [](const Framework::Datagram&) {};
    for (const char* id : {"nod", "wave", "nod"}) {
      // Each action takes effect in the client at once: under the first configuration it gains 10
      // + 1 + 10 = 21, while the server has yet to hear of it. The wave lies between the nods, so
      // that a nod also has to survive behind a removed action.
      EXPECT_TRUE(User().Metadata().Actions.Get(id).Make(User()).IsRight());
      Player.Frames(2);
    }
    EXPECT_EQ(Get<CommandManagerModel>().Count(), 3u);
  }
  // Another client of the same player.
  Framework::Reply SendFromElsewhere(const Shared::UserMessage& message) {
    Framework::BinaryWriteStream fields;
    message.WriteBinary(fields);
    const Framework::Bytes bytes = fields.ToArray();
    Framework::BinaryReadStream stream(bytes);
    // Goes straight to the room and not over the network, so it arrives also while the interceptor
    // swallows datagrams.
    return Play.Services.Room.Handle("player1", std::string(message.Type()), stream);
  }
  void ExpectTwoNods() {
    WaitForServer();
    // Two nods give 20. A wave that still counted would make it 21, and one taken for a cheer
    // 1020.
    EXPECT_EQ(ServerUser().GetCounter("supply").Amount(), _supplies + 20);
    EXPECT_EQ(User().GetCounter("supply").Amount(), _supplies + 20);
  }

  const Framework::Bytes _first = ConfigurationWith(Gives("wave", 1) + ", " + Gives("nod", 10));
  const Framework::Bytes _second = ConfigurationWith(Gives("cheer", 1000) + ", " + Gives("nod", 10));
  std::int64_t _supplies = 0;
};

TEST_F(Updates, LoadTheGameAnewUnderAPlayerWhoLosesOnlyWhatIsNoMore) {
  Start();
  for (const Framework::Bytes* next : {&_second, &_first, &_second}) {
    // Of the two configurations, the first alone adds a wave. The way back from the second to the
    // first therefore makes no actions, and ExpectTwoNods then checks that the supplies have not
    // moved since the round before.
    if (User().Metadata().Actions.Contains("wave")) NodWaveNod();
    ReplaceServer(*next);
    Framework::DatagramInterceptor = nullptr;
    const int version = LocalGame::ConfigurationVersionOf(*next);
    Player.WaitUntil([&] { return SessionScope() && User().Metadata().Version == version; }, "the next version");
    WaitUntilPlaying();
    ExpectTwoNods();
  }
}

// For the server, the player has the second configuration by then.
TEST_F(Updates, RunNothingAsSomethingElseWhereAnotherClientHasSignedInSince) {
  Start();
  NodWaveNod();
  ReplaceServer(_second);
  const int version = LocalGame::ConfigurationVersionOf(_second);
  ASSERT_TRUE(SendFromElsewhere(Shared::ConnectionInitRequest(Shared::IUser::DataVersion, version)).IsRight());
  Framework::DatagramInterceptor = nullptr;
  Player.WaitUntil([&] { return SessionScope() && User().Metadata().Version == version; }, "the next version");
  WaitUntilPlaying();
  ExpectTwoNods();
}

TEST_F(Updates, TakeNothingOfAnotherClientForTheAnswersOfThisOne) {
  Player.ExpectsErrors = true;
  Start();
  NodWaveNod();
  ReplaceServer(_first);
  const int version = User().Metadata().Version;
  ASSERT_TRUE(SendFromElsewhere(Shared::ConnectionInitRequest(Shared::IUser::DataVersion, version)).IsRight());
  for (int times = 0; times < 2; ++times) {
    Shared::ActionMakeRequest wave(User().Metadata().Actions.Enum(), User().Metadata().Actions.Get("wave"),
                                   User().Time().Now());
    // The index is read from the server for each wave, so that the second passes as a new action
    // and not as a repeat of the first.
    wave.Index.SetValue(Play.Services.Room.PlayerOf("player1").NextIndex());
    ASSERT_TRUE(SendFromElsewhere(wave).IsRight());
  }
  Framework::DatagramInterceptor = nullptr;
  EXPECT_THAT(Player.TextOf("exception_dialog/Root"), testing::HasSubstr("Connection trouble"));
  Player.Click("ConfirmButton");
  WaitUntilPlaying();
  // Nothing is claimed about which actions counted, just that both sides agree once the player has
  // confirmed the dialog.
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(Updates, AreLoadedAlsoAfterOneThatWasTakenBack) {
  Start();
  const int first = User().Metadata().Version, second = LocalGame::ConfigurationVersionOf(_second);
  ReplaceServer(_second);
  const auto& outdated = Get<ILobbyReloadController>().Outdated;
  // Outdated is bound by reference, so each check sees its present value. Once the client's
  // version has been refused, the server goes back to that very version, and the same update
  // offered again later still has to load.
  Player.WaitUntil([&] { return outdated == first; }, "the refusal");
  ReplaceServer(_first);
  WaitUntilPlaying();
  ASSERT_EQ(User().Metadata().Version, first);
  ReplaceServer(_second);
  Player.WaitUntil([&] { return SessionScope() && User().Metadata().Version == second; }, "the next version");
  WaitUntilPlaying();
}

TEST_F(Updates, AreLoadedAlsoByAGameThatHasBegunWithTheVersionBefore) {
  for (const Framework::Bytes* next : {&_second, &_first, &_second}) {
    Launch();
    // The server changes after the lobby is there and before play begins. Each round starts with
    // the version that the round before has ended on: first to second, second to first, first to
    // second.
    Player.WaitUntil([] { return LobbyScope() != nullptr; }, "the lobby");
    ReplaceServer(*next);
    WaitUntilPlaying();
    EXPECT_EQ(User().Metadata().Version, LocalGame::ConfigurationVersionOf(*next));
    Quit();
  }
}

TEST_F(Updates, RunWhatAKilledClientHasSavedAndSayWhatTheyCannot) {
  std::string log;
  const Framework::Listener written(Engine::Log::Written(), [&](const Engine::LogEntry& entry) { log += entry.Text; });
  Start();
  NodWaveNod();
  // Gives the client time to save its waiting actions, which have not reached the server and would
  // be lost with the process.
  Player.Frames(150);
  Kill();
  ReplaceServer(_second);
  Start();
  ExpectTwoNods();
  EXPECT_THAT(log, testing::ContainsRegex("an update has removed: action_make_request .*\"action\":\"wave\""));
  // An action that can't be run must not make the saved file count as damaged.
  EXPECT_FALSE(Application->Data().Has("Messages.bin.damaged"));
}

TEST_F(Updates, TakeASeasonOutUnderAPlayerWhoKeepsEverythingElse) {
  ReplaceServer(ConfigurationBehind(R"({
    "counters": {"season_points": "default", "min_tournament_season": "default"},
    "events": {"season": {"tournament_event": {
      "requirement": [], "schedule": "tournament_event_0", "tournament": "season",
      "milestones": [{"$milestone": ["season_points", 20, "empty"]}]
    }}},
    "tournaments": {"season": {
      "event_id": "season", "points_counter": "season_points", "complete_action": "empty", "placements": ["empty"]
    }},
    "offer_collections": {"season": {"schedule": "tournament_event_0", "requirement": [], "offer_ids": ["season_gift"]}},
    "include": [
      {"$boost": ["mini_event", "season_boost", 0, "$turn_of_boost", 0, "true", "true", "empty", "empty"]},
      {"$free_offer": ["season_gift", [], "empty"]}
    ]
  })"));
  std::optional<LocalServer::Companion> ann(std::in_place, Play.Services, "ann");
  // Matches the 20 points of the milestone in the configuration above. The points, the gift and
  // the tournament leave ann with a state that refers to things the next configuration doesn't
  // add.
  ann->AtServer().State().GetCounter("season_points").Add(20);
  ann->AtServer().State().GetCounter("supply").SetAmount(777);
  ASSERT_TRUE(ann->Make("empty"));
  const Shared::Metadata& season = ann->Metadata();
  ASSERT_TRUE(ann->Send(Shared::IntentFreeProductPurchaseRequest(season, season.Offers.Get("season_gift"),
                                                                 Shared::StoreInfo::Enum().GooglePlay,
                                                                 Play.Services.Room.Now()))
                  .IsRight());
  // Without this event there would be nothing to take out, and the zero below would prove nothing.
  ASSERT_EQ(ann->User().ReadOnly().Tournaments.Events.Count(), 1);
  // Leaves before the server is replaced and signs in anew afterwards, so that ann's state is
  // taken up under the new configuration.
  ann.reset();

  ReplaceServer(_first);
  const int version = LocalGame::ConfigurationVersionOf(_first);
  ASSERT_TRUE(SendFromElsewhere(Shared::ConnectionInitRequest(Shared::IUser::DataVersion, version)).IsRight());
  ann.emplace(Play.Services, "ann");
  EXPECT_EQ(ann->User().GetCounter("supply").Amount(), 777);
  EXPECT_EQ(ann->User().ReadOnly().Tournaments.Events.Count(), 0);
}

}  // namespace
}  // namespace Zendrik::Game
