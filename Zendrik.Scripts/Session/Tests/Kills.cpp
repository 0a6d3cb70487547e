// Client and server are processes of their own, on a line that loses a third of its datagrams in both directions, and
// are killed at random moments, while the player rolls, builds, upgrades, claims, and meets, raids and robs others.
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
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Messages/DeveloperMessages.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Orvane.Local.Shared/Messages/RaidMessages.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Commands/MessagesSerializer.h"
#include "Zendrik.Scripts/Session/Tests/LobbyClient.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;
using LocalServer::WaitUntil;

// Events change them by the clock.
bool IsOfEvents(const std::string& counter) {
  static const std::set<std::string> few{"supply_boost", "card_boom_cards", "album_fever_percent",
                                         "base_rush_next_prize"};
  return few.contains(counter) || counter.starts_with("mini_event_");
}

// What actions change, and neither a start nor the clock does.
std::string ProgressOf(Shared::IUser& user) {
  // In whichever order the counters have come.
  std::map<std::string, std::string> counters;
  for (const auto& [description, counter] : user.Counters()) {
    if (IsOfEvents(description.Id())) continue;
    Framework::BinaryWriteStream stream;
    counter.WriteBinary(stream);
    counters[description.Id()].assign(stream.Written().begin(), stream.Written().end());
  }
  Framework::BinaryWriteStream stream;
  for (const Shared::IData* node :
       std::initializer_list<const Shared::IData*>{&user.Randoms(), &user.CurrentPath(), &user.Buildings()}) {
    node->WriteBinary(stream);
  }
  std::string all(stream.Written().begin(), stream.Written().end());
  for (const auto& [id, counter] : counters) all += id + counter;
  return Framework::Sha256(all);
}

// They pay what the server has settled, or the way to which has been paid for.
constexpr const char* Payments[] = {"pvp", "raid", "heist_big"};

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
      _hasPaidRaid = false;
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
    if (TryLeadToOthers(user)) return Say("made", fmt::format("{} {} way", _lastMove, ProgressOf(user)));
    AskAboutOthers(user);
    const Shared::ActionDescription* const action = ChooseMove(user);
    if (!action) return;
    // A raid that has just come may forbid the next step.
    if (action->Make(user).IsLeft()) return;
    _hasPaidRaid |= action->Id() == "raid";
    Say("made", fmt::format("{} {} {}", _lastMove, ProgressOf(user), action->Id()));
  }
  // While somebody else is due, the dice wait.
  const Shared::ActionDescription* ChooseMove(Shared::IUser& user) {
    const auto& all = user.Metadata().Actions;
    // The server takes a raid's result back as it runs the payment. Until then it would pay the next raid too.
    _hasPaidRaid &= user.ReadOnly().Raid.Result.Value().has_value();
    const auto canMake = [&](const Shared::ActionDescription& action) {
      return !(_hasPaidRaid && action.Id() == "raid") && action.Check(user).IsRight();
    };
    for (const char* const payment : Payments) {
      if (canMake(all.Get(payment))) return &all.Get(payment);
    }
    const Shared::ActionDescription* action = _moves.Choose(user);
    // Between rolls, whatever else the configuration allows.
    for (int tries = 0; (!action || action->Id() == "dice_roll") && tries < 40; ++tries) {
      const Shared::ActionDescription& other = all.Enum()[static_cast<int>(_random() % all.Enum().Count())];
      if (!other.Id().starts_with("call_off_") && canMake(other)) action = &other;
    }
    return action;
  }
  // The cards that do so are rare.
  bool TryLeadToOthers(Shared::IUser& user) {
    const auto has = [&](const char* counter) { return user.GetCounter(counter).Amount() > 0; };
    const char* counter = "heist_availability_points";
    if (!has("heist_kind") || has(counter)) {
      if (has("raid_availability_points") || user.ReadOnly().Raid.Result.Value() || _random() % 20 != 0) return false;
      counter = has("heist_kind") || _random() % 2 == 0 ? "raid_availability_points" : "heist_kind";
    }
    const std::int64_t amount = std::string_view(counter) == "heist_kind" ? 2 : 1;
    auto message = std::make_unique<Shared::CheatsSetCounterRequest>(user.Metadata());
    message->Time.SetValue(_lastMove);
    message->Counter.SetValue(&user.Metadata().Counters.Get(counter));
    message->Amount.SetValue(amount);
    user.GetCounter(counter).SetAmount(amount);
    Commands().Send(std::move(message));
    return true;
  }
  // Again after a while, for the server may have been killed over it.
  void AskAboutOthers(Shared::IUser& user) {
    using enum Shared::PvpStateData::PvpState;
    if (_lastMove < _nextQuestion) return;
    _nextQuestion = _lastMove + 400;
    const auto stage = user.ReadOnly().PvpCombat.State.State();
    const auto& decisions = Shared::PvpDecisionDescription::Enum();
    if (stage == SearchOpponent || stage == WaitForPlayerReady) Commands().Send<Shared::ReadyForPvpRequest>();
    if (stage == MakingDecision)
      Commands().Send<Shared::PvpDecisionRequest>(_random() % 2 ? decisions.Attack : decisions.Greet);
    const Shared::RaidData& raid = user.ReadOnly().Raid;
    if (user.GetCounter("raid_availability_points").Amount() == 0 || raid.Result.Value()) return;
    if (!raid.Description.Value())
      return void(Commands().Send<Shared::RaidDataRequest>(user.Metadata(), user.Metadata().Raids.Get("default"), 0));
    const auto& chests = Shared::RaidChestDescription::Enum();
    Commands().Send<Shared::OutgoingRaidRequest>(*chests.TryFromIndex(static_cast<int>(_random() % chests.Count())));
  }
  void SayWhatIsAnswered() {
    const auto waiting = std::ranges::count_if(Commands().GetUserRoomQueue(), [](const Shared::UserMessage* message) {
      return dynamic_cast<const Shared::MessageWithTime*>(message) != nullptr;
    });
    Say("waiting", fmt::format("{} {:d}", waiting, Commands().IsSending().Value()));
  }

  LocalServer::BadNetwork _line;
  LobbyClient _client;
  const Engine::Files _serverFiles;
  const std::string _url;
  LocalGame::RandomMoves _moves;
  std::mt19937 _random{std::random_device()()};
  std::int64_t _lastMove = 0, _nextQuestion = 0;
  bool _hasPaidRaid = false;
};

// Follows the bot's lines through all its lives.
struct Account {
  // The state that was loaded last, and the one after each action since.
  struct Step {
    std::int64_t Time;
    std::string Progress, Action;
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
      words >> step.Time >> step.Progress >> step.Action;
      if (IsPayment(step)) ++Counts[step.Action];
    } else if (what == "waiting") {
      std::size_t waiting;
      words >> waiting >> IsSending;
      Answered = Steps.size() - 1 - waiting;
      return;
    } else if (what == "reloaded") {
      // On such a line the answer with the whole state may be lost each time that it is asked for.
      EXPECT_THAT(line, testing::AnyOf(testing::StartsWith("bot reloaded NetworkExceptionParameters"),
                                       testing::HasSubstr("Condition = \"duplicate\"")));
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
  bool HasPaymentUnderWay() const {
    return HasActionsUnderWay() &&
           std::any_of(Steps.begin() + static_cast<std::ptrdiff_t>(Answered) + 1, Steps.end(), IsPayment);
  }

 private:
  static bool IsPayment(const Step& step) { return std::ranges::count(Payments, step.Action) > 0; }

  void Load(const std::string& progress) {
    if (!Steps.empty()) {
      const auto kept = Steps.begin() + static_cast<std::ptrdiff_t>(std::max(Answered, Saved));
      EXPECT_NE(std::ranges::find(kept, Steps.end(), progress, &Step::Progress), Steps.end())
          << "of " << Steps.size() - 1 << " actions, " << Answered << " were answered and " << Saved << " saved";
      if (Saved > Answered) ++Counts["starts with saved actions"];
    }
    Steps = {{0, progress, ""}};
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
      // The means last without any recovery.
      LocalServer::LocalServices services(
          _folder / "server",
          {.Seed = 1, .StartAt = "board+base+inventory+trophy_road+albums+store+pvp+raids+heists+events"});
      // A player without an account is handed to nobody.
      services.Accounts.Handle({"POST", "/guest", {{"device_id", "device"}}, ""});
      Shared::IUser& user = services.Room.PlayerOf("player1").State();
      for (const char* counter : {"energy", "supply"}) user.GetCounter(counter).SetAmount(1'000'000);
      // One of each, at least.
      user.GetCounter("raid_availability_points").SetAmount(1);
      user.GetCounter("heist_kind").SetAmount(2);
      user.GetCounter("pvp_cycle_length").SetAmount(15);
      user.Metadata().Actions.Get("schedule_rival_pvp").Reward->Award(user);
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
                                             "1", "--bad-line", "--log-messages", "--developer"});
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
    if (_account.HasPaymentUnderWay()) ++_account.Counts["client kills with payments under way"];
    _account.EndLife();
    const std::optional<std::string> file = Engine::Files(_folder / "client" / "Files").Read("Messages.bin");
    if (!file) return;
    const auto saved = MessagesSerializer::Deserialize(Framework::Bytes(file->begin(), file->end()), *_metadata);
    ASSERT_TRUE(saved);
    for (const auto& message : saved->Messages) {
      if (const auto* action = dynamic_cast<const Shared::MessageWithTime*>(message.get()))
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
  const auto isPaying = [&] { return _account.HasPaymentUnderWay(); };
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
      Await("a payment is under way", isPaying);
      KillServer();
      StartServer();
      ++_account.Counts["server kills"];
      // More than the old server can have answered.
      Await("the client plays on",
            [&, before = _account.Counts["made"]] { return _account.Counts["made"] > before + 60; });
    }
    PauseUpTo(1000);
    // Every other kill waits for its chance, or a short run might meet none.
    if (kill % 2 == 0) Await("saved payments are under way", [&] { return isPaying() && _account.Steps.size() > 10; });
    KillClient();
  }
  StartClient();
  AwaitLoad();
  // A duel comes seldom: a few kills, or ten on a busy machine, may end before the first.
  for (const char* const payment : Payments)
    Await(fmt::format("it has made \"{}\"", payment), [&] { return _account.Counts[payment] > 0; });
  KillClient();
  KillServer();

  fmt::print("{} actions run; {}\n", _run.size(), testing::PrintToString(_account.Counts));
  EXPECT_GE(_account.Counts["client kills with actions under way"], kills / 4);
  EXPECT_GT(_account.Counts["starts with saved actions"], 0);
  EXPECT_GT(std::ssize(_run), kills);
}

}  // namespace
}  // namespace Zendrik::Game
