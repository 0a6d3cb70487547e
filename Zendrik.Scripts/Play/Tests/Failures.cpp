/*
 * Breaks one thing at a time around a game and checks what the player is told, what is logged and
 * whether play goes on. BadDay puts a web server between the client and its configurations, and
 * its tests change the answers and read back what was asked. LostConnection starts from a game
 * whose connection is already cut. Other tests spoil the device's folder or the services' files,
 * and Program runs the built executable as a child process to see how it ends. Obstacles and
 * refusals are taken away before the step that has to succeed.
 */
#include <fmt/format.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/inotify.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

#include <nlohmann/json.hpp>

#include "LocalGame/GameConfiguration.h"
#include "LocalServer/Tests/Process.h"
#include "Orvane.Framework/Streams/GZip.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Play/Bot/Referee.h"
#include "Zendrik.Scripts/Play/Tests/Installation.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"
#include "Zendrik.Scripts/Session/Lobby/StartStep.h"
#include "Zendrik.Scripts/Session/Scopes/GamePauseStateProvider.h"
#include "Zendrik.Scripts/Session/Scopes/Installer.h"
#include "Zendrik.Scripts/Start/Dialogs/ErrorDialog.h"

namespace Zendrik::Game {
namespace {

using LocalServer::HttpAnswer;
using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

// Stands for an address where nobody listens, so that a connection is refused at once.
constexpr const char* Nowhere = "http://127.0.0.1:1";
// Comes with status 200, so that only its content tells that it isn't what was asked for.
constexpr const char* Page = "<html>Sign in to this network</html>";

// Drops whoever knocks without a word, for the one place in its queue is taken.
struct SilentMachine {
  // Listening on a socket without an address makes the system choose a free port, so getsockname
  // can tell it only after listen. Caller then takes the place in the queue, and as nobody accepts
  // it, the place stays taken until the destructor.
  SilentMachine() {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    listen(Listener, 0);
    getsockname(Listener, reinterpret_cast<sockaddr*>(&address), &size);
    connect(Caller, reinterpret_cast<const sockaddr*>(&address), size);
    Url = fmt::format("http://127.0.0.1:{}/", ntohs(address.sin_port));
  }
  ~SilentMachine() {
    close(Caller);
    close(Listener);
  }

  const int Listener = socket(AF_INET, SOCK_STREAM, 0), Caller = socket(AF_INET, SOCK_STREAM, 0);
  std::string Url;
};

// The client asks a web server of the test's for its configurations, and the real services for the rest.
class BadDay : public Installation {
 protected:
  BadDay() {
    Player.ExpectsErrors = true;
    StaticOptions::ServicesUrl = Web.Url();
    const std::string accounts = Play.Services.Url();
    Entry = {{"version", 1},
             {"server_addresses",
              {{{"address", "127.0.0.1"}, {"port", std::stoi(accounts.substr(accounts.rfind(':') + 1))}}}},
             {"metadata_version", LocalGame::ConfigurationVersion()},
             {"metadata_url_patterns", {Web.Url() + "/first/{0}", Web.Url() + "/second/{0}"}}};
    // The web server is served along with the services, as the test and its server share one loop.
    Play.AlsoServe = [this] { Web.Serve(); };
  }

  static std::string Configuration() {
    return {LocalGame::ConfigurationFile().begin(), LocalGame::ConfigurationFile().end()};
  }
  PauseState Pause() const { return Get<GamePauseStateProvider>().PauseState().Value(); }

  // Presses the button and so ends the game. A test that goes on after it has to launch again.
  void ExpectLoadingError(const std::string& cause) {
    EXPECT_THAT(Player.TextOf("exception_dialog/Root"), AllOf(HasSubstr("could not be loaded"), HasSubstr("Quit")));
    EXPECT_THAT(Player.Errors, Contains(AllOf(HasSubstr("Receive exception"), HasSubstr(cause))));
    Player.Click("ConfirmButton");
    EXPECT_TRUE(HasQuit());
    EXPECT_EQ(LobbyScope(), nullptr);
  }

  // Put into the answer anew at every request, so a change counts from the next question on.
  nlohmann::json Entry;
  std::map<std::string, HttpAnswer> Answers;  // by the first part of the path
  // In the order of asking, without the shop and the analytics, whose requests would make the
  // lists unpredictable.
  std::vector<std::string> Asked;
  // Declared after the members its handler uses, so that it is built after them and destroyed
  // before them.
  LocalServer::HttpServer Web{[this](const LocalServer::HttpRequest& request) -> HttpAnswer {
    // "/first/7" has its second slash at 6, which gives the 5 characters "first". Without a second
    // slash the length becomes huge and the name runs to the end, as in "config.json".
    const std::string name = request.Path.substr(1, request.Path.find('/', 1) - 1);
    if (name == "shop") return Play.Services.Room.Handle(request).value();
    if (name != "analytics") Asked.push_back(name);
    if (Answers.contains(name)) return Answers.at(name);
    return {200, name == "config.json" ? nlohmann::json{{"versions", {Entry}}}.dump() : Configuration()};
  }};
};

TEST_F(BadDay, WithNoServerTheGameCannotBeLoaded) {
  AsksQuestions = true;
  // Replaces the address that BadDay has set, so even its web server isn't reached.
  StaticOptions::ServicesUrl = Nowhere;
  Launch();
  Player.Wait("ConfirmButton");
  Look("NoServer");
  // The back button must leave the dialog standing, since its text is read next.
  Player.Back();
  ExpectLoadingError("Failed to load client config");
}

TEST_F(BadDay, WithNoConnectionThePlayerMayTryAgain) {
  AsksQuestions = true;
  const SilentMachine silent;
  // Three ways to have no connection: what is no address, a machine that stays silent and an
  // address that can't be reached. The test's own web server is off the list, so Asked stays
  // empty.
  ChangeContent("Settings/BuildSettings.json", R"(["{services}/"])",
                fmt::format(R"(["no address", "{}", "http://255.255.255.255/"])", silent.Url));
  Launch();
  for (int tries = 1; tries <= 2; ++tries) {
    EXPECT_THAT(Player.TextOf("UniversalConfirmPopup"), HasSubstr("No connection"));
    Look("NoConnection");
    // One error for each round of all the addresses, not one for each address.
    EXPECT_THAT(Player.Errors, testing::SizeIs(tries));
    Player.Click("OkButton");
    // The next round shows a popup of the same name, and without this wait the old one could be
    // read twice.
    Player.WaitUntilGone("UniversalConfirmPopup");
  }
  EXPECT_THAT(Asked, testing::IsEmpty());
  EXPECT_FALSE(HasQuit());
}

TEST_F(BadDay, AnOutdatedClientIsSentToTheStore) {
  // The client takes the entry with version 1 in the other tests, so 2 makes it too old.
  Entry["version"] = 2;
  Launch();
  EXPECT_THAT(Player.TextOf("UniversalConfirmPopup"), HasSubstr("Time to update"));
  Look("Outdated");
  Player.Click("OkButton");
  EXPECT_THAT(OpenedUrls, ElementsAre(EndsWith("/store")));
  EXPECT_TRUE(HasQuit());
}

TEST_F(BadDay, MaintenanceStopsTheGameAndThenItsStartFiveMinutesAhead) {
  constexpr std::int64_t minute = 60'000;
  // In milliseconds. The works start 6 minutes after the start of the game, and the one minute
  // passed below leaves 5, at which the game must stop.
  Entry["technical_works"] = {{"enable", true}, {"start_ts", StartTime + 6 * minute}, {"duration", 90 * minute}};
  Start();
  Play.Pass(std::chrono::minutes(1));
  EXPECT_THAT(Player.TextOf("exception_dialog/Root"),
              AllOf(HasSubstr("maintenance"), HasSubstr("January 1"), HasSubstr("Restart")));
  // Ten more frames would show an error that is reported again and again, where exactly one is
  // expected.
  Player.Frames(10);
  EXPECT_THAT(Player.Errors, ElementsAre(HasSubstr("Technical works started")));

  Player.Click("ConfirmButton");
  // The refused start shows a dialog of the same name, told apart by its "Quit" where the first
  // had "Restart".
  Player.WaitUntilGone("exception_dialog/Root");
  EXPECT_THAT(Player.TextOf("exception_dialog/Root"), AllOf(HasSubstr("maintenance"), HasSubstr("Quit")));
  Look("Maintenance");
  EXPECT_EQ(LobbyScope(), nullptr);
}

TEST_F(BadDay, WhatIsNoClientConfigurationIsPassedOver) {
  ChangeContent("Settings/BuildSettings.json", R"(["{services}/config.json"])",
                R"(["{services}/mirror", "{services}/config.json"])");
  Answers["mirror"] = {200, Page};
  Start();
  EXPECT_THAT(Asked, ElementsAre("mirror", "config.json", "first"));

  // From no JSON at all to a wrong type deep inside. The last number is 2^32 + 1, which would pass
  // for version 1 if it were cut to 32 bits.
  for (const char* broken :
       {Page, "", "{}", R"({"versions": 1})", R"({"versions": [[]]})", R"({"versions": [{"version": 1.5}]})",
        R"({"versions": [{"version": 1, "cdn_urls": [3]}]})",
        R"({"versions": [{"version": 1, "metadata_version": 4294967297}]})"}) {
    SCOPED_TRACE(broken);
    Answers["config.json"] = {200, broken};
    // Both lists are emptied in each round, so that an earlier failure can't satisfy the checks of
    // a later one.
    Player.Errors.clear();
    Asked.clear();
    Launch();
    ExpectLoadingError("Failed to load client config");
    EXPECT_THAT(Asked, ElementsAre("mirror", "config.json"));
  }
}

TEST_F(BadDay, OneLostAnswerIsAskedForAgain) {
  Web.AnswersHalf = true;
  Launch();
  // The half answers must last until the first question has come, and end before the client gives
  // up. The second "config.json" below is the repeated question.
  Player.WaitUntil([this] { return !Asked.empty(); }, "the first question");
  Web.AnswersHalf = false;
  WaitUntilPlaying();
  EXPECT_THAT(Asked, ElementsAre("config.json", "config.json", "first"));
}

TEST_F(BadDay, TheConfigurationComesFromTheCacheTheServersOrTheProgram) {
  std::string damaged = Configuration();
  // A gzip stream ends with four bytes of checksum and four of length, so the sixth byte from the
  // end belongs to the checksum. The content itself stays whole.
  damaged[damaged.size() - 6] ^= 1;  // its checksum
  for (const HttpAnswer& first : {HttpAnswer{404, ""}, HttpAnswer{200, Page}, HttpAnswer{200, damaged}}) {
    Answers["first"] = first;
    Asked.clear();
    Start();
    EXPECT_THAT(Asked, ElementsAre("config.json", "first", "second"));
    // Spoils what the start has just cached, or the next round would take it from there and ask
    // for neither "first" nor "second".
    Application->Data().Write("CachedMetadata.bin", "damaged");
  }
  // The cache is still damaged here, so this start fetches the configuration and caches it. The
  // next one needs just the client configuration.
  Restart();

  Asked.clear();
  Restart();
  EXPECT_THAT(Asked, ElementsAre("config.json"));

  Application->Data().Remove("CachedMetadata.bin");
  // With no version named and no cache, what is left is the configuration that comes with the
  // program. The list isn't cleared in between, so it holds one question from each of the two
  // restarts.
  Entry.erase("metadata_version");
  Restart();
  EXPECT_THAT(Asked, ElementsAre("config.json", "config.json"));
  EXPECT_THAT(Player.Errors, testing::IsEmpty());
}

TEST_F(BadDay, WithoutAConfigurationTheGameCannotBeLoaded) {
  Answers = {{"first", {200, Page}}, {"second", {503, ""}}};
  Launch();
  ExpectLoadingError("all remote urls failed");

  // Unpacks without an error but is far too short, so the failure comes from reading the content
  // and not from fetching it.
  const Framework::Bytes stump = Framework::CompressGZip(Framework::Bytes(1));
  Answers["first"] = {200, {stump.begin(), stump.end()}};
  Launch();
  ExpectLoadingError("Metadata deserialization error");
}

TEST_F(BadDay, AConfigurationWithWhichNoStateCanBeReadIsFetchedAnew) {
  // Long enough to pass as a configuration, so the trouble shows only when the player's state is
  // read with it.
  const Framework::Bytes zeros = Framework::CompressGZip(Framework::Bytes(100'000));
  Answers["first"] = {200, {zeros.begin(), zeros.end()}};
  Launch();
  Player.Wait("exception_dialog/Root");
  EXPECT_THAT(Player.Errors, Contains(HasSubstr("The player's state can't be read")));

  Answers.clear();
  Player.Click("ConfirmButton");
  WaitUntilPlaying();
  // The second "first" proves that the restart didn't take the useless configuration from the
  // cache.
  EXPECT_THAT(Asked, ElementsAre("config.json", "first", "config.json", "first"));
}

TEST_F(BadDay, TheConfigurationIsCachedAlsoWhereTheGameIsClosedBeforeItIsReady) {
  for (int starts = 1; starts <= 2; ++starts) {
    Launch();
    Player.WaitUntil([] { return LobbyScope() != nullptr; }, "the lobby");
    // If the session existed already, the test would say nothing about a game closed early.
    ASSERT_EQ(SessionScope(), nullptr);
    Quit();
  }
  Answers = {{"first", {404, ""}}, {"second", {404, ""}}};
  Start();
  // Of the three starts only the first asks for the configuration. The last one could not have got
  // it, as both addresses answer 404 by then.
  EXPECT_THAT(Asked, ElementsAre("config.json", "first", "config.json", "config.json"));
}

TEST_F(BadDay, AnAccountServiceThatStaysSilentIsPassedOverOrWaitedFor) {
  const nlohmann::json silent = {{"address", "127.0.0.1"}, {"port", 1}};
  // Put before the good address, so the client has to get past it, at the price of one logged
  // error.
  Entry["server_addresses"].insert(Entry["server_addresses"].begin(), silent);
  Start();
  EXPECT_THAT(Player.Errors, testing::SizeIs(1));

  // Now the good address fails too, so the client must wait with a hint and no lobby until whole
  // answers come.
  Play.Services.Http.AnswersHalf = true;
  Launch();
  Player.Wait("LateHint");
  Look("Late");
  EXPECT_EQ(LobbyScope(), nullptr);
  Play.Services.Http.AnswersHalf = false;
  WaitUntilPlaying();
}

TEST_F(BadDay, WhoIsNotLetInToPlayIsToldAndComesInAsSoonAsTheyMayWithoutAFlood) {
  const nlohmann::json addresses =
      std::exchange(Entry["server_addresses"], {{{"address", "127.0.0.1"}, {"port", Web.Port()}}});
  // Names the real game service, which refuses everybody meanwhile. So the last answer gets the
  // client past the accounts and has it turned away one step later, with the same hint to show.
  const nlohmann::json grant = {
      {"uid", "player1"}, {"token", "grant"}, {"host", "127.0.0.1"}, {"port", Play.Services.Game.Port()}};
  Play.Services.Game.RefuseWith = "destination_error";
  for (const HttpAnswer& answer : {HttpAnswer{500, ""}, HttpAnswer{414, ""}, HttpAnswer{400, "database_not_found"},
                                   HttpAnswer{200, grant.dump()}}) {
    SCOPED_TRACE(answer.Status);
    Answers = {{"healthz", {200, "ok"}}, {"guest", {200, R"({"auth_token": "key"})"}}, {"game", answer}};
    Asked.clear();
    Launch();
    Player.Wait("LateHint");
    EXPECT_FALSE(Player.Shown("exception_dialog/Root"));
    // More than 10 questions show that the client keeps trying, fewer than 40 that it pauses
    // between them.
    EXPECT_THAT(std::ranges::count(Asked, "game"), testing::AllOf(testing::Gt(10), testing::Lt(40)));
  }
  Entry["server_addresses"] = addresses;
  Launch();
  Player.Wait("LateHint");
  Play.Services.Game.RefuseWith.reset();
  WaitUntilPlaying();
}

TEST_F(Installation, AStoredKeyThatNoServiceWouldTakeIsReplaced) {
  Start();
  const std::int64_t id = User().PublicId().Value();
  Quit();
  // Written after Quit, so that the running game can't overwrite it. The stream is a temporary,
  // closed at the end of this line and thus before the start.
  std::ofstream(DataFolder / "Files/FileTokenStorage/auth_auth_key") << std::string(60'000, 'x') << "|guest";
  Start();
  EXPECT_EQ(User().PublicId().Value(), id);
}

TEST_F(Installation, WhomTheServerTurnsAwayIsToldAndMayTryAgain) {
  Player.ExpectsErrors = true;
  Start();
  // The first gives the player's grant to somebody else, the second refuses by name. Neither is
  // noticed until Cut makes the client connect again.
  const std::function<void()> mishaps[] = {[&] { Play.Services.Game.Grant("player1", "another window's"); },
                                           [&] { Play.Services.Game.RefuseWith = "closed for today"; }};
  for (const auto& mishap : mishaps) {
    mishap();
    Play.Services.Game.Cut();
    EXPECT_THAT(Player.TextOf("exception_dialog/Root"), AllOf(HasSubstr("Connection trouble"), HasSubstr("Restart")));
    Look("TurnedAway");
    // Has to come before the click, or the restart would be refused too.
    Play.Services.Game.RefuseWith.reset();
    Player.Click("ConfirmButton");
    WaitUntilPlaying();
  }
}

// No step is built before its turn, so that a constructor that throws stands for any failure of it.
TEST_F(BadDay, EachStepThatThrowsEndsInTheErrorDialog) {
  AsksQuestions = true;
  Launch();
  // Accepted once before the loop, as no round clicks this dialog away.
  Player.Click("license_agreement_dialog/OkButton");
  int failed = 0;
  for (const Engine::ServiceRow& row : BaseInstaller::Find(Engine::KeyOf<LoadInstaller>())->Rows()) {
    const Engine::ServiceClass* const step = Engine::ServiceClass::Find(row.Name);
    const bool isStep =
        step && (step->IsDerivedFrom(typeid(AsyncStartStep)) || step->IsDerivedFrom(typeid(SyncStartStep)));
    if (!isStep || row.Name == "UnlockUIStep" || row.Name == "DevelopSelectServerStep" ||
        row.Name == "CreateOfflineConnectionStep")
      continue;
    SCOPED_TRACE(row.Name);
    // Keeps the type and the deleter and replaces just the constructor, under the same name, so
    // the installer's row finds it.
    const Engine::ServiceClass broken{
        step->Type, [](Engine::Scope&) -> void* { throw Framework::Error("out of order"); }, step->Delete};
    Engine::ServiceClass::Register(broken);
    Launch();
    // A wait that throws must not leave the loop here, because the lines below put the true step
    // back for the rounds that follow.
    EXPECT_NO_THROW(ExpectLoadingError(step->Name() + " failed"));
    Quit();
    Engine::ServiceClass::Register(*step);
    ++failed;
  }
  // Guards against a loop that finds no steps and so passes without testing.
  EXPECT_GE(failed, 22);
}

TEST_F(BadDay, ContentThatIsMissingEndsInTheErrorDialog) {
  ChangeContent("Settings/Quality.set.json", "");
  Launch();
  ExpectLoadingError("device_quality_profiles");
}

TEST_F(BadDay, AnErrorInPlayPausesTheGameUntilItIsRestarted) {
  Start();
  std::string copied;
  // Declared after the text it writes to, so it stops listening before that text is gone.
  const Framework::Listener clipboard(Application->TextCopied, [&](const std::string& text) { copied = text; });
  Engine::Guard([] { throw Framework::Error("first"); });
  Get<ExceptionsModel>().Process(NetworkExceptionParameters("second"));
  EXPECT_THAT(Player.TextOf("exception_dialog/Root"), HasSubstr("Something went wrong"));
  Look("Error");
  EXPECT_EQ(Pause(), PauseState::Full);
  Player.Click("CopyIdButton");
  EXPECT_EQ(copied, std::to_string(User().PublicId().Value()));
  // The info and the id that the player can pass on must stand in the log beside the place of the
  // error, so that a report can be matched with its cause.
  const std::string told = fmt::format("{}, ID: {}", Player.TextOf("ExceptionInfo"), copied);
  EXPECT_THAT(Player.Errors, Contains(AllOf(HasSubstr("(Zendrik.Scripts/Play/Tests/Failures.cpp:"), HasSubstr(told))));
  Player.Click("ConfirmButton");
  WaitUntilPlaying();

  // Somebody else reloads, and the pause goes with the dialog.
  Get<ExceptionsModel>().Process(NetworkExceptionParameters("third"));
  Player.Wait("ConfirmButton");
  // Reloads without the dialog's button, so the dialog has to close and release its pause by
  // itself.
  Get<ILobbyReloadController>().Reload();
  WaitUntilPlaying();
  EXPECT_EQ(Pause(), PauseState::Default);
  EXPECT_FALSE(Player.Shown("ConfirmButton"));
}

TEST_F(Installation, ARollThatTheServerRefusesIsTakenBackByAReload) {
  Player.ExpectsErrors = true;
  for (const bool isAnswerLost : {false, true}) {
    Start();
    WaitForServer();
    // Changes the server alone, after all earlier commands have arrived. The client still believes
    // it has energy, so it rolls and the server refuses.
    ServerUser().GetCounter("energy").SetAmount(0);
    ASSERT_NE(User().GetCounter("energy").Amount(), 0);
    Player.Errors.clear();
    const auto roll = [this] { Player.Click("DiceButton"); };
    isAnswerLost ? LoseAnswerTo(roll) : roll();
    Player.Wait("LoadingScreen");
    WaitUntilPlaying();
    EXPECT_EQ(User().GetCounter("rolls_made").Amount(), 0);
    EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
    EXPECT_THAT(Player.Errors, testing::Contains(HasSubstr("The server refuses \"dice_roll\"")));
    Quit();
    // Gives the server's player energy again, or the client of the second round would have none to
    // roll with.
    ServerUser().GetCounter("energy").SetAmount(50);
  }
}

TEST_F(Installation, ADiskThatCannotBeWrittenIsCalledThatAndLosesNoRoll) {
  Player.ExpectsErrors = true;
  const std::filesystem::path services = DataFolder.parent_path() / "Services";
  const auto expectTold = [&] {
    Player.Wait("ConfirmButton");
    EXPECT_THAT(Player.TextOf("exception_dialog/Root"), HasSubstr("disk is full"));
    Quit();
  };
  // A folder that bears the name of the temporary file can't be opened for writing, so the account
  // can't be saved.
  std::filesystem::create_directory(services / ".player1.account.new");
  Launch();
  expectTold();
  EXPECT_THAT(Play.Services.Accounts.Uids(), testing::IsEmpty());
  std::filesystem::remove(services / ".player1.account.new");

  Start();
  WaitForServer();
  for (const char* name : {".player1.player.new", ".Journal.new"}) std::filesystem::create_directory(services / name);
  Player.Click("DiceButton");
  expectTold();
  // The obstacles are still there, so a second start must tell the same and not pass over the
  // unsaved roll.
  Launch();
  expectTold();

  for (const char* name : {".player1.player.new", ".Journal.new"}) std::filesystem::remove(services / name);
  Start();
  // Exactly 1: the roll survived two failed sessions and wasn't made twice.
  EXPECT_EQ(ServerUser().GetCounter("rolls_made").Amount(), 1);
}

TEST_F(Installation, AFullDeviceIsCalledThatToo) {
  Player.ExpectsErrors = true;
  const std::filesystem::path files = DataFolder / "Files";
  const auto fill = [&](const char* file) {
    std::filesystem::create_directories(files);
    // Each write to /dev/full fails for lack of space, which gives a full disk for one chosen
    // file. Removing the link later leaves the device itself alone.
    std::filesystem::create_symlink("/dev/full", files / file);
  };
  const auto expectTold = [&](const char* file) {
    Player.Wait("ConfirmButton");
    EXPECT_THAT(Player.TextOf("exception_dialog/Root"), HasSubstr("disk is full"));
    std::filesystem::remove(files / file);
  };
  fill(".GameSettings.json.new");
  Launch();
  expectTold(".GameSettings.json.new");
  Start();
  fill(".Messages.bin.new");
  Player.Click("DiceButton");
  expectTold(".Messages.bin.new");
  Look("FullDisk");
  Player.Click("ConfirmButton");
  WaitUntilPlaying();
}

TEST_F(Installation, ADeviceThatTakesNoPreferencesIsCalledFullOnceAndTheGameGoesOn) {
  Player.ExpectsErrors = true;
  Start();
  const std::filesystem::path obstacle = DataFolder / ".Preferences.json.new";
  std::filesystem::create_symlink("/dev/full", obstacle);
  // Remembered to prove below that the message caused no reload, which would have built another
  // scope.
  const Engine::Scope* const session = SessionScope();
  Application->Preferences().SetInt("changes", 1);
  EXPECT_THAT(Player.TextOf("system_message_dialog/Root"), HasSubstr("The disk is full"));
  Look("FullDiskMessage");
  Player.Click("system_message_dialog/ConfirmButton");
  Player.WaitUntilGone("system_message_dialog/Root");
  // Fails to be saved like the first change, but must bring neither a second message nor a second
  // error.
  Application->Preferences().SetInt("changes", 2);
  Player.Click("DiceButton");
  Player.Frames(60);
  EXPECT_FALSE(Player.Shown("system_message_dialog/Root"));
  EXPECT_EQ(SessionScope(), session);
  EXPECT_THAT(Player.Errors, ElementsAre(HasSubstr("The preferences can't be saved")));

  std::filesystem::remove(obstacle);
  Restart();
  // The value that could not be written was kept in memory and saved once the obstacle was gone.
  EXPECT_EQ(Application->Preferences().GetInt("changes"), 2);
}

TEST_F(Installation, ARecordThatNoLongerFitsOnTheDeviceKeepsNobodyFromPlaying) {
  Player.ExpectsErrors = true;
  // The game hasn't run yet, so the folder for the link has to be made here.
  std::filesystem::create_directories(DataFolder / "Files");
  const std::filesystem::path obstacle = DataFolder / "Files/.Promotions.json.new";
  std::filesystem::create_symlink("/dev/full", obstacle);
  Start();
  EXPECT_THAT(Player.TextOf("system_message_dialog/Root"), HasSubstr("The disk is full"));
  EXPECT_THAT(Player.Errors, ElementsAre(HasSubstr("Promotions.json can't be saved")));
  Player.Click("system_message_dialog/ConfirmButton");
  Player.Click("DiceButton");
  WaitForServer();
  EXPECT_EQ(ServerUser().GetCounter("rolls_made").Amount(), 1);
}

TEST_F(Installation, AFolderIsADeviceThatFindsItsGameAgainWithoutItsTokens) {
  Start();
  const std::int64_t first = User().PublicId().Value();
  Quit();
  // Takes the tokens alone. The rest of the folder is enough to find the same player, while
  // removing all of it below makes a new one.
  std::filesystem::remove_all(DataFolder / "Files/FileTokenStorage");
  Start();
  EXPECT_EQ(User().PublicId().Value(), first);
  Quit();
  std::filesystem::remove_all(DataFolder);
  Start();
  EXPECT_NE(User().PublicId().Value(), first) << "whoever knows the machine and the folder finds out the id";
}

struct Program : testing::Test {
  const Engine::TemporaryFolder Folder;

  LocalServer::Process Start(const char* output, const std::filesystem::path& content = "Content") const {
    return {Folder / output, [&] {
              // The executable is looked for beside the test's own, whatever the working directory
              // is. execl returns only when it fails.
              const std::string path = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "zendrik";
              execl(path.c_str(), path.c_str(), "--frames", "1000000", "--data", (Folder / "Data").c_str(), "--content",
                    content.c_str(), "--services", Nowhere, nullptr);
            }};
  }
  // The status holds an exit code only for a program that ended by itself, so tests that end it by
  // a signal read the status directly.
  static int ExitStatusOf(LocalServer::Process& program) {
    LocalServer::WaitUntil("it ends", [&] { return program.Status().has_value(); });
    return WEXITSTATUS(*program.Status());
  }
  static void WaitForStart(const LocalServer::Process& program) {
    LocalServer::WaitUntil("it starts", [&] { return program.Output().find("Started.") != std::string::npos; });
  }
  // Lets the next client hang: it waits for ever as it saves its preferences, because they go into a pipe that is full.
  void PrepareHang() {
    std::filesystem::create_directory(Folder / "Data");
    const std::string file = Folder / "Data/.Preferences.json.new";
    ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);
    // Open for reading and writing, the pipe needs no other side to open it and always has a
    // reader. Without O_NONBLOCK the loop below would itself hang at the full pipe instead of
    // ending.
    _pipe = open(file.c_str(), O_RDWR | O_NONBLOCK);
    while (write(_pipe, "", 1) == 1) continue;
    _watch = inotify_init();
    // Watched from here on, after the test's own opening, so the event that comes is the
    // program's.
    inotify_add_watch(_watch, file.c_str(), IN_OPEN);
  }
  void WaitForHang() const {
    // Waits at most 90 seconds for the program to open the pipe, which is the last thing it does
    // before it blocks.
    pollfd opened{_watch, POLLIN, 0};
    ASSERT_EQ(poll(&opened, 1, 90'000), 1);
  }
  ~Program() override {
    // Both stay -1 in tests that prepare no hang.
    for (const int file : {_pipe, _watch}) {
      if (file >= 0) close(file);
    }
  }

 private:
  int _pipe = -1, _watch = -1;
};

TEST_F(Program, FailsWhereItsFirstSceneIsDamaged) {
  // A copy is damaged, so the content that other tests use stays whole.
  std::filesystem::copy("Content", Folder / "Content", std::filesystem::copy_options::recursive);
  std::filesystem::resize_file(Folder / "Content/Start.json", 400);
  LocalServer::Process program = Start("Output.txt", Folder / "Content");
  EXPECT_EQ(ExitStatusOf(program), 1);
  EXPECT_THAT(program.Output(), AllOf(HasSubstr("line 11"), HasSubstr("can't start")));
}

TEST_F(Program, HasItsDataToItselfUntilItIsKilled) {
  LocalServer::Process first = Start("First.txt");
  WaitForStart(first);
  LocalServer::Process second = Start("Second.txt");
  EXPECT_EQ(ExitStatusOf(second), 1);
  EXPECT_THAT(second.Output(), AllOf(HasSubstr("Another game is using"), HasSubstr("--data")));
  // Killed, the first game can't tidy up after itself, and yet the third must find the data free.
  ASSERT_TRUE(first.Kill());
  WaitForStart(Start("Third.txt"));
}

TEST_F(Program, ShowsWhereItHangsWhenItIsAborted) {
  PrepareHang();
  LocalServer::Process program = Start("Output.txt");
  WaitForHang();
  program.Signal(SIGABRT);
  LocalServer::WaitUntil("it ends", [&] { return program.Status().has_value(); });
  // The program must die of the signal itself after writing its trace, not exit with a code.
  EXPECT_TRUE(WIFSIGNALED(*program.Status()) && WTERMSIG(*program.Status()) == SIGABRT);
  EXPECT_THAT(program.Output(), AllOf(HasSubstr("crash: Aborted\nat "), HasSubstr("Engine/Storage/"),
                                      HasSubstr("at main (Zendrik.Scripts/Play/main.cpp:")));
}

TEST_F(Program, EndsAtTheSecondSignalWhereItHangs) {
  PrepareHang();
  LocalServer::Process program = Start("Output.txt");
  WaitForHang();
  LocalServer::WaitUntil("it ends", [&] {
    // Sent at every look until the program ends, since the first signal alone can't end a loop
    // that hangs.
    program.Signal(SIGINT);
    return program.Status().has_value();
  });
}

TEST(ErrorCode, IsThatOfTheTextInAscii) {
  EXPECT_EQ(GetExceptionCode(SystemExceptionParameters("ab", "c")), 23805551);
  EXPECT_EQ(GetExceptionCode(SystemExceptionParameters("")), 23436550);
  // In UTF-16 the letter is one unit and the die two, and each becomes a question mark, which
  // makes three.
  EXPECT_EQ(GetExceptionCode(SystemExceptionParameters("é🎲")), GetExceptionCode(SystemExceptionParameters("???")));
}

class LostConnection : public BadDay {
 protected:
  void SetUp() override {
    Start();
    WaitForServer();
    // Set before the cut, so that the first attempt to come back is refused already. This refusal
    // keeps the client trying, unlike the one that ends in a dialog above.
    Play.Services.Game.RefuseWith = "already_connected";
    Play.Services.Game.Cut();
    Player.Wait("connection_widget");
  }
  void Reconnect() {
    Play.Services.Game.RefuseWith.reset();
    Player.WaitUntilGone("connection_widget");
  }
};

TEST_F(LostConnection, ShowsOnlyAWidgetWhileThePlayerCanPlayOn) {
  Look("Widget");
  Play.Pass(std::chrono::seconds(50));
  Reconnect();
  // Together 100 seconds, more than the 60 that bring up the dialog in the last test, so the count
  // must not go on from the first loss.
  Play.Pass(std::chrono::seconds(50));
  Player.Frames(10);
  EXPECT_FALSE(Player.Shown("reconnection_dialog/Root"));
  EXPECT_EQ(Pause(), PauseState::Default);
}

TEST_F(LostConnection, StopsTheGameForARequestThatCannotWaitAndLeavesOtherPausesAlone) {
  Get<CommandManagerModel>().Send<Shared::ReadyForPvpRequest>();
  Player.Wait("reconnection_dialog/Root");
  Player.Back();
  Look("Reconnection");
  EXPECT_EQ(Pause(), PauseState::Unscaled);

  // A second holder of the same pause. The dialog may release just its own, so the state changes
  // only when this one is reset.
  GamePauseStateProvider::Pause other = Get<GamePauseStateProvider>().Hold(PauseState::Unscaled);
  Reconnect();
  EXPECT_FALSE(Player.Shown("reconnection_dialog/Root"));
  EXPECT_EQ(Pause(), PauseState::Unscaled);
  other.reset();
  EXPECT_EQ(Pause(), PauseState::Default);
}

TEST_F(LostConnection, ReloadsWhenTheLastAttemptHasRunOut) {
  Play.Pass(std::chrono::seconds(60));
  Player.Wait("reconnection_dialog/Root");
  // The count is seen running, and then the reload comes without a click.
  Player.WaitUntil([&] { return Player.TextOf("reconnection_dialog/Timer") == "11 s"; }, "the count");
  Player.Wait("LoadingScreen");
  EXPECT_EQ(Pause(), PauseState::Default);
  // The server refuses until here, so the reload could not have finished before.
  Reconnect();
  WaitUntilPlaying();
}

}  // namespace
}  // namespace Zendrik::Game
