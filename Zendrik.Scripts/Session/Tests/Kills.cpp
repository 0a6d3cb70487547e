// Client and server are processes of their own, on a line that loses a third of its datagrams in both directions, and
// are killed at random moments, while the player rolls, builds, upgrades and claims.
// ZENDRIK_KILLS=100 runs the long form.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>
#include <sstream>

#include "Engine/Tests/TemporaryFolder.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalGame/RandomMoves.h"
#include "LocalServer/BadNetwork.h"
#include "LocalServer/LocalServices.h"
#include "LocalServer/Players/PlayerFile.h"
#include "LocalServer/Tests/Process.h"
#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"
#include "Orvane.Framework/Text/Sha256.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Randoms/RandomDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Commands/MessagesSerializer.h"
#include "Zendrik.Scripts/Session/Tests/LobbyClient.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;
using LocalServer::WaitUntil;

std::string DigestOf(std::initializer_list<const Shared::IData*> nodes) {
  Framework::BinaryWriteStream stream;
  for (const Shared::IData* node : nodes) node->WriteBinary(stream);
  return Framework::Sha256(std::string(stream.Written().begin(), stream.Written().end()));
}

// What actions change, and a start does not.
std::string ProgressOf(Shared::IUser& user) {
  return DigestOf({&user.Counters(), &user.Randoms(), &user.CurrentPath(), &user.Buildings()});
}

// Plays for ever, and says what it knows among the lines of its log. An action is known by its time.
class Bot {
 public:
  Bot(const std::filesystem::path& folder, std::string url, int run)
      : _line(static_cast<unsigned>(run)),
        _client(folder / "client"),
        _serverFiles(folder / "server"),
        _url(std::move(url)),
        _moves(static_cast<unsigned>(run)) {}

  [[noreturn]] void Play() {
    while (true) {
      _client.Open(_url, LocalGame::LoadConfiguration());
      do {
        Frame();
      } while (_client.Errors.empty() && !(_client.IsReady() && Commands().Count() == 0));
      if (_client.Errors.empty())
        Say("loaded", fmt::format("{} {:d}", ProgressOf(_client.User()), HasTheServersState()));
      for (int frame = 0; _client.Errors.empty(); ++frame) {
        // In bursts, so that commands go alone as well as in batches.
        if ((frame % 100 < 15 || frame % 10 == 0) && Commands().Count() < 40) MakeMove();
        Frame();
        SayWhatIsAnswered();
      }
      // As the player does who is shown the dialog.
      _client.Root.Resolve<LobbyLifetimeScopeService>().Close();
      for (const std::string& error : std::exchange(_client.Errors, {})) Say("reloaded", error);
      _client.Step(10ms, 0);
    }
  }

 private:
  static void Say(std::string_view what, const std::string& text) { fmt::print(stderr, "bot {} {}\n", what, text); }
  CommandManagerModel& Commands() { return _client.Scope->Resolve<CommandManagerModel>(); }

  void Frame() {
    // Or each datagram that is lost while it connects would cost half a second.
    if (auto& data = _client.Scope->Resolve<Network::NetworkModel>().UserPeer.ConnectionData) data->StartRtt = 5;
    _client.Step(25ms, 0);
    std::this_thread::sleep_for(2ms);
  }
  bool HasTheServersState() {
    Shared::IUser& user = _client.User();
    // From a copy: the running server's vault is its own.
    const Engine::TemporaryFolder folder;
    const Engine::Files copy(folder);
    const std::string name = LocalServer::PlayerFileOf("player1");
    copy.Write(name, _serverFiles.Read(name).value());
    const std::string file = LocalServer::Vault(copy).Read(name).value();
    Shared::UserClientData stored(user.Metadata());
    return stored.ReadValue(
               Framework::MessagePackDecoder::Decode(Framework::Bytes(file.begin(), file.end()))["state"]) &&
           ProgressOf(stored) == ProgressOf(user);
  }
  void MakeMove() {
    Shared::IUser& user = _client.User();
    if (user.Time().Now() <= _lastMove) return;
    _lastMove = user.Time().Now();
    const Shared::ActionDescription* action = _moves.Choose(user);
    // Between rolls, whatever else the configuration allows.
    for (int tries = 0; action->Id() == "dice_roll" && tries < 40; ++tries) {
      const auto& all = user.Metadata().Actions.Enum();
      const Shared::ActionDescription& other = all[static_cast<int>(_random() % all.Count())];
      if (other.Check(user).IsRight()) action = &other;
    }
    action->Make(_client.User());
    Say("made", fmt::format("{} {}", _client.User().Time().Now(), ProgressOf(_client.User())));
  }
  void SayWhatIsAnswered() {
    const auto waiting =
        std::ranges::count(Commands().GetUserRoomQueue(), "action_make_request", &Shared::UserMessage::Type);
    Say("waiting", fmt::format("{} {:d}", waiting, Commands().IsSending().Value()));
  }

  LocalServer::BadNetwork _line;
  LobbyClient _client;
  const Engine::Files _serverFiles;
  const std::string _url;
  LocalGame::RandomMoves _moves;
  std::mt19937 _random{std::random_device()()};
  std::int64_t _lastMove = 0;
};

// Follows the bot's lines through all its lives.
struct Account {
  // The state that was loaded last, and the one after each action since.
  struct Step {
    std::int64_t Time;
    std::string Progress;
  };
  std::vector<Step> Steps;
  std::size_t Answered = 0, Saved = 0;  // how many of these actions
  bool IsSending = false;
  std::map<std::string, int> Counts;

  void Read(const std::string& line) {
    std::istringstream words(line);
    std::string who, what;
    if (!(words >> who >> what) || who != "bot") return;
    if (what == "made") {
      Step& step = Steps.emplace_back();
      words >> step.Time >> step.Progress;
    } else if (what == "waiting") {
      std::size_t waiting;
      words >> waiting >> IsSending;
      Answered = Steps.size() - 1 - waiting;
      return;
    } else if (what == "reloaded") {
      EXPECT_THAT(line, testing::StartsWith("bot reloaded NetworkExceptionParameters"));
      EXPECT_THAT(line, testing::Not(testing::HasSubstr("out_of_sync")));
      if (_isPlaying) Saved = Steps.size() - 1;
      EndLife();
    } else if (what == "loaded") {
      std::string progress;
      bool hasTheServersState;
      words >> progress >> hasTheServersState;
      EXPECT_TRUE(hasTheServersState);
      Load(progress);
    }
    ++Counts[what];
  }
  void NoteSaved(std::int64_t time) {
    const auto step = std::ranges::find(Steps, time, &Step::Time);
    if (step != Steps.end()) Saved = std::max(Saved, static_cast<std::size_t>(step - Steps.begin()));
  }
  void EndLife() { _isPlaying = IsSending = false; }
  bool HasActionsUnderWay() const { return IsSending && Answered + 1 < Steps.size(); }

 private:
  void Load(const std::string& progress) {
    if (!Steps.empty()) {
      const auto kept = Steps.begin() + static_cast<std::ptrdiff_t>(std::max(Answered, Saved));
      EXPECT_NE(std::ranges::find(kept, Steps.end(), progress, &Step::Progress), Steps.end())
          << "of " << Steps.size() - 1 << " actions, " << Answered << " were answered and " << Saved << " saved";
      if (Saved > Answered) ++Counts["starts with saved actions"];
    }
    Steps = {{0, progress}};
    Answered = Saved = 0;
    _isPlaying = true;
  }

  bool _isPlaying = false;
};

class Kills : public testing::Test {
 protected:
  // Below the ports that the system hands out, so that they are still free for the next server.
  Kills() {
    {
      // Those that need no other player, and change nothing by the minute. The means last without any recovery.
      LocalServer::LocalServices services(_folder / "server",
                                          {.Seed = 1, .StartAt = "board+base+inventory+trophy_road+albums+store"});
      // A player without an account is handed to nobody.
      services.Accounts.Handle({"POST", "/guest", {{"device_id", "device"}}, ""});
      Shared::IUser& user = services.Room.PlayerOf("player1").State();
      for (const char* counter : {"energy", "supply"}) user.GetCounter(counter).SetAmount(1'000'000);
      services.Serve();
    }
    do {
      _port = 20'000 + static_cast<int>(std::random_device()() % 10'000);
      StartServer();
    } while (_server->Url.empty() && testing::Value(_server->Output(), testing::HasSubstr("local-server: ")));
  }
  void StartServer() {
    _server.emplace(_folder / "server.log",
                    std::vector<std::string>{"--data", _folder / "server", "--port", std::to_string(_port), "--seed",
                                             "1", "--bad-line", "--log-messages"});
  }
  void KillServer() {
    EXPECT_TRUE(_server->Kill()) << _server->Output();
    std::istringstream lines(_server->Output());
    for (std::string line; std::getline(lines, line) && !lines.eof();) {
      EXPECT_THAT(line, testing::Not(testing::HasSubstr("refused action_make_request")));
      if (line.find("ran action_make_request") == std::string::npos) continue;
      EXPECT_TRUE(_run.insert(std::stoll(line.substr(line.find("\"time\":") + 7))).second) << "twice: " << line;
    }
  }

  void StartClient() {
    _read = 0;
    ++_lives;
    _client.emplace(_folder / "client.log", [&] { Bot(_folder, _server->Url, _lives).Play(); });
  }
  void ReadClient() {
    const std::string output = _client->Output();
    for (std::size_t end; (end = output.find('\n', _read)) != std::string::npos; _read = end + 1) {
      _account.Read(output.substr(_read, end - _read));
    }
  }
  void Await(const std::string& what, const std::function<bool()>& condition) {
    WaitUntil(what, [&] {
      if (_client->Status()) throw std::runtime_error("The client has ended:\n" + _client->Output());
      ReadClient();
      return condition();
    });
  }
  void AwaitLoad() {
    Await("the player is loaded",
          [&, before = _account.Counts["loaded"]] { return _account.Counts["loaded"] > before; });
  }
  void KillClient() {
    EXPECT_TRUE(_client->Kill()) << _client->Output();
    ReadClient();
    if (_account.HasActionsUnderWay()) ++_account.Counts["client kills with actions under way"];
    _account.EndLife();
    const std::optional<std::string> file = Engine::Files(_folder / "client" / "Files").Read("Messages.bin");
    if (!file) return;
    const auto saved = MessagesSerializer::Deserialize(Framework::Bytes(file->begin(), file->end()), *_metadata);
    ASSERT_TRUE(saved);
    for (const auto& message : *saved) {
      if (const auto* action = dynamic_cast<const Shared::ActionMakeRequest*>(message.get()))
        _account.NoteSaved(action->Time.Value());
    }
  }
  void PauseUpTo(int milliseconds) { std::this_thread::sleep_for(1ms * (_random() % milliseconds)); }

  const Engine::TemporaryFolder _folder;
  const std::unique_ptr<Shared::Metadata> _metadata = LocalGame::LoadConfiguration();
  std::mt19937 _random{1};
  int _port = 0, _lives = 0;
  std::optional<LocalServer::ServerProcess> _server;
  std::optional<LocalServer::Process> _client;
  std::size_t _read = 0;  // of the client's output
  Account _account;
  std::set<std::int64_t> _run;  // the actions that a server says it has run
};

TEST_F(Kills, NoActionRunsTwiceAndNoneThatWasAnsweredOrSavedIsLost) {
  const char* asked = std::getenv("ZENDRIK_KILLS");
  const int kills = asked ? std::atoi(asked) : 10;
  const auto isUnderWay = [&] { return _account.HasActionsUnderWay(); };
  for (int kill = 0; kill < kills && !HasFailure(); ++kill) {
    StartClient();
    if (kill % 5 == 3) {
      // While it signs in, or sends what was saved.
      PauseUpTo(1500);
      KillClient();
      continue;
    }
    AwaitLoad();
    if (kill % 5 == 1) {
      PauseUpTo(500);
      Await("actions are under way", isUnderWay);
      KillServer();
      StartServer();
      ++_account.Counts["server kills"];
      // More than the old server can have answered.
      Await("the client plays on",
            [&, before = _account.Counts["made"]] { return _account.Counts["made"] > before + 60; });
    }
    PauseUpTo(1000);
    // Every other kill waits for its chance, or a short run might meet none.
    if (kill % 2 == 0) Await("saved actions are under way", [&] { return isUnderWay() && _account.Steps.size() > 10; });
    KillClient();
  }
  StartClient();
  AwaitLoad();
  KillClient();
  KillServer();

  fmt::print("{} actions run; {}\n", _run.size(), testing::PrintToString(_account.Counts));
  EXPECT_GE(_account.Counts["client kills with actions under way"], kills / 4);
  EXPECT_GT(_account.Counts["starts with saved actions"], 0);
  EXPECT_GT(std::ssize(_run), kills);
}

}  // namespace
}  // namespace Zendrik::Game
