#include "Zendrik.Scripts/Play/Bot/Bot.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Engine/Application/Screen.h"
#include "Engine/Frames/Time.h"
#include "LocalGame/NewPlayer.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

// Between two rolls: what it has never met it would else look for without end.
constexpr int MostVisits = 2;
// After so many turns without a roll they keep quiet, or what they do could pass for a game that gets on.
constexpr int TurnsOfMischief = 400;

}  // namespace

Bot::Bot(SteppedGame& game, BotOptions options)
    : BotMind{.Game = game, .Random = std::mt19937(options.Seed), .IsCalm = options.IsCalm},
      Habit(static_cast<BotMind&>(*this)),
      _options(options),
      _referee(*this) {
  for (const HabitKind* kind : HabitKind::All()) _habits.push_back({*kind, kind->Make(*this)});
  for (const char* what : {"BackKey", "AnyButton", "WildTapping", "ConnectionLost", "GlancedAway", "LookedAway",
                           "Killed", "SlowShop", "HudCompared", "ServerCompared"})
    BotMind::Met.Expect(what);
  if (options.HasUnevenFrames) {
    game.Player.DrawFrameTime = [this] {
      return std::chrono::milliseconds(OneIn(100) ? 500 + Below(2501) : 4 + Below(147));
    };
  }
  if (!game.Application) game.Start();
  Attach();
}

Bot::~Bot() {
  Habit::Game().Player.DrawFrameTime = nullptr;
}

void Bot::Attach() {
  for (const Shared::ActionDescription& action : User().Metadata().Actions) {
    _actions.push_back(action.OnMade.Listen(Framework::On<&Bot::OnMade>(this)));
  }
  _referee.AfterLaunch();
  for (const Known& habit : _habits) habit.Way->AfterLaunch();
}

void Bot::OnMade(const Shared::ActionDescription& action, Shared::IUser&) {
  _referee.OnAction(action.Id());
  if (action.Id() == "dice_roll") _turnsSinceRoll = 0;
  for (const Known& habit : _habits) habit.Way->OnAction(action.Id());
}

void Bot::Play(int rolls) {
  PlayUntil([this, end = Met()["Roll"] + rolls] { return Met()["Roll"] >= end; });
}

void Bot::PlayUntil(const std::function<bool()>& hasEnough) {
  Explained([&] {
    bool& isLeaving = BotMind::IsLeaving;
    // Something may come up while it is checked.
    for (isLeaving = hasEnough(); !isLeaving || !_referee.CheckWhatIsShown(); isLeaving = isLeaving || hasEnough()) {
      TakeTurn();
    }
    _referee.CheckServer();
  });
}

void Bot::StopAt(const std::function<bool()>& isThere) {
  Explained([&] {
    for (BotMind::IsLeaving = false; !isThere();) TakeTurn();
  });
}

void Bot::Explained(const std::function<void()>& play) {
  try {
    play();
  } catch (const std::exception& error) {
    std::string scene;
    if (_lastToPlay) scene = fmt::format("The last habit to play was {}.\n", Framework::TypeName(typeid(*_lastToPlay)));
    if (Habit::Game().Application) {
      Engine::Scope* const scope = CurrentScope();
      const auto* const log = scope ? scope->TryResolve<LocalCrashReporter>() : nullptr;
      scene +=
          fmt::format("{}\n{}", Engine::Player::Tree(), fmt::join(log ? log->Lines : std::deque<std::string>(), "\n"));
    }
    // tools/hunt tells what stands before the empty line.
    throw Framework::Error(
        fmt::format("Seed {}, roll {}: {}\n\n{}", _options.Seed, Met()["Roll"], error.what(), scene));
  }
}

double Bot::SecondsPlayed() const {
  return _secondsOfEarlierRuns + Engine::Time::UnscaledNow();
}

void Bot::TakeTurn() {
  for (const Known& habit : _habits) {
    if (IsOpen(habit)) {
      for (const std::string_view what : habit.Kind.Expects) BotMind::Met.Expect(what);
    }
    habit.Way->Watch();
  }
  const IState* const state = Habit::Game().Get<GameStateMachineModel>().State();
  if (std::exchange(_state, state) != state && state) BotMind::Met.Add(state->Name());

  if (SecondsPlayed() > _shopAnswersAt) Habit::Game().Play.Services.Http.Holds.clear();

  // Whoever answers true has played frames, which ends the sight.
  const Sight sight;
  _referee.Watch(sight);
  if (_referee.IsPuzzled()) {
    Wait(1);
    return;
  }
  const bool isQuiet = ++_turnsSinceRoll > TurnsOfMischief;
  if (isQuiet || (!TryRestart(sight) && !TryMischief(sight))) TryHabits(sight);
  Wait(_options.IsCalm ? 0.15 : Between(0, 0.5));
}

bool Bot::IsOpen(const Known& habit) const {
  return habit.Kind.Feature.empty() || LocalGame::IsFeatureOpen(User(), habit.Kind.Feature);
}

bool Bot::TryRestart(const Sight& sight) {
  if (!_options.Restarts || BotMind::IsLeaving || _options.IsCalm) return false;
  Moment moment{"RestartAnywhere", 600};
  for (const Known& habit : _habits) {
    if (const Moment own = habit.Way->MomentToRestart(sight); own.Rarity > 0) {
      moment = own;
      break;
    }
  }
  // Once the kind is known, one at most for a roll: the next has to come without.
  if (IsPatient() || (Met()[moment.Name] > 0 && _rollOfLastRestart == Met()["Roll"])) return false;
  if (!Fancies(moment.Name, moment.Rarity)) return false;
  _rollOfLastRestart = Met()["Roll"];
  const std::string_view absence = OneIn(12) ? "AwayForDays" : OneIn(6) ? "AwayForHours" : "AwayForMinutes";
  const int mostSeconds = absence == "AwayForDays" ? 10 * 86'400 : absence == "AwayForHours" ? 12 * 3'600 : 600;
  const bool looksAway = Fancies("LookedAway", 4), kills = !looksAway && Fancies("Killed", 3);
  // Or what was made in the last seconds would be lost, and rightly.
  if (kills) Habit::Game().WaitForServer();

  _referee.BeforeRestart();
  for (const Known& habit : _habits) habit.Way->BeforeRestart();
  _actions.clear();
  const std::chrono::seconds time(Below(mostSeconds));
  looksAway ? LookAway(time) : CloseGame(time, kills);
  Attach();
  BotMind::Met.Add(moment.Name);
  BotMind::Met.Add(absence);
  return true;
}

void Bot::CloseGame(std::chrono::seconds time, bool kills) {
  _secondsOfEarlierRuns = SecondsPlayed();
  SteppedGame& game = Habit::Game();
  kills ? game.Kill() : game.Quit();
  if (kills) BotMind::Met.Add("Killed");
  game.Play.Pass(time);

  LocalServer::LocalServices& services = game.Play.Services;
  services.Http.Holds.clear();
  services.Serve();
  if (Fancies("SlowShop", 4)) {
    BotMind::Met.Add("SlowShop");
    services.Http.Holds = "/shop/";
    _shopAnswersAt = _secondsOfEarlierRuns + Between(5, 40);
  }
  game.Start();
}

void Bot::LeaveWindow(std::chrono::seconds time) {
  Engine::Application& application = *Habit::Game().Application;
  application.SetFocus(false);
  application.SetPaused(true);
  Wait(0.1);
  Habit::Game().Play.Pass(time);
  application.SetPaused(false);
  application.SetFocus(true);
  Wait(0.1);
}

// The game loads anew for whoever comes back to its window after more than a minute.
void Bot::LookAway(std::chrono::seconds time) {
  LeaveWindow(std::chrono::seconds(61) + time);
  Habit::Game().WaitUntilPlaying();
  BotMind::Met.Add("LookedAway");
}

bool Bot::TryMischief(const Sight& sight) {
  if (IsPatient()) return false;
  if (Fancies("BackKey", 40)) {
    BotMind::Met.Add("BackKey");
    const BackButtonStackResolver& screens = ScreenContext::Current().BackButton;
    const IBackButtonHandler* const last = screens.Handlers().empty() ? nullptr : screens.Handlers().back();
    Back();
    // It may have closed what had only begun to come.
    if (last && !screens.Has(*last)) BotMind::Untold.clear();
    return true;
  }
  if (Fancies("GlancedAway", 200)) {
    BotMind::Met.Add("GlancedAway");
    LeaveWindow(std::chrono::seconds(Below(55)));
    return true;
  }
  // One that is lost again while the client signs in is an error in its log.
  const bool isConnected = Habit::Game().Get<Network::NetworkModel>().UserPeer.IsConnected().Value();
  if (isConnected && Fancies("ConnectionLost", 200)) {
    BotMind::Met.Add("ConnectionLost");
    Habit::Game().Play.Services.Game.Cut();
    return Wait(0.5);
  }
  // Another language would leave habits that read the screen at a loss.
  if (Fancies("AnyButton", 25) && !sight.Find("LanguageWindow")) {
    const std::vector<const Engine::Object*> buttons = sight.Buttons();
    if (!buttons.empty() && Press(buttons[Below(buttons.size())])) {
      BotMind::Met.Add("AnyButton");
      return true;
    }
  }
  const bool isOnCard = sight.Find("ChanceDialog");
  const std::string_view tapping = isOnCard ? "WildTappingOnCard" : "WildTapping";
  if (!Fancies(tapping, isOnCard ? 25 : 150)) return false;
  // Most buttons lie near the middle line.
  const double reach = OneIn(3) ? 0.5 : 0.25;
  for (int taps = 10 + Below(30); taps > 0; --taps) {
    const Engine::Vector2 screen = Engine::Screen::Extent();
    const double x = Between(0.5 - reach, 0.5 + reach), y = Between(0, 1);
    Habit::Game().Player.ClickAt({static_cast<float>(x * screen.X), static_cast<float>(y * screen.Y)}, Below(2));
  }
  BotMind::Met.Add(tapping);
  return true;
}

bool Bot::TryHabits(const Sight& sight) {
  const auto frame = Engine::Time::Frame();
  const auto hasPlayed = [&](const Known& habit, bool (Habit::*way)(const Sight&)) {
    ((*habit.Way).*way)(sight);
    if (Engine::Time::Frame() == frame) return false;
    _lastToPlay = habit.Way.get();
    return true;
  };
  for (const Known& habit : _habits) {
    if (hasPlayed(habit, &Habit::Answer)) return true;
  }
  if (BotMind::IsLeaving || !_referee.IsAtRest()) return false;
  if (!_options.IsCalm && OneIn(5)) return TryChecks();

  if (std::exchange(_rollOfLastVisit, Met()["Roll"]) != _rollOfLastVisit) _visits = 0;
  // Each in its turn is the first to be asked. The last of all is the one that rolls.
  const std::size_t others = _habits.size() - 1, first = Below(others);
  for (std::size_t i = 0; i < others && _visits < MostVisits && !_options.IsCalm; ++i) {
    const Known& habit = _habits[(first + i) % others];
    if (IsOpen(habit) && hasPlayed(habit, &Habit::Enter)) return ++_visits;
  }
  return hasPlayed(_habits.back(), &Habit::Enter);
}

bool Bot::TryChecks() {
  _referee.CheckWhatIsShown();
  if (OneIn(3)) _referee.CheckServer();
  return true;
}

}  // namespace Zendrik::Game
