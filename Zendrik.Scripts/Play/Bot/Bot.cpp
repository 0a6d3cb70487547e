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

// How many features the bot visits between two rolls. There has to be a limit: it always wants to visit those where
// something hasn't happened yet, and would never roll again.
constexpr int MostVisits = 2;
// After this many turns without a roll, the bot only answers what is shown. Otherwise it might go on pressing buttons
// and restarting for ever, and nobody would notice that the game hangs.
constexpr int TurnsOfMischief = 400;

}  // namespace

// Creates all habits of the bot, starts the game if it isn't running, and begins to watch it.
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
      const bool isLong = OneIn(100);
      return std::chrono::milliseconds(isLong ? 500 + Below(2501) : 4 + Below(147));
    };
  }
  if (!game.Application) game.Start();
  Attach();
}

Bot::~Bot() {
  Habit::Game().Player.DrawFrameTime = nullptr;
}

// Begins to watch the game, which has just been launched.
void Bot::Attach() {
  for (const Shared::ActionDescription& action : User().Metadata().Actions) {
    _actions.push_back(action.OnMade.Listen(Framework::On<&Bot::OnMade>(this)));
  }
  _referee.AfterLaunch();
  for (const Known& habit : _habits) habit.Way->AfterLaunch();
}

// The game has made an action.
void Bot::OnMade(const Shared::ActionDescription& action, Shared::IUser&) {
  _referee.OnAction(action.Id());
  if (action.Id() == "dice_roll") _turnsSinceRoll = 0;
  for (const Known& habit : _habits) habit.Way->OnAction(action.Id());
}

void Bot::Play(int rolls) {
  PlayUntil([this, end = Met()["Roll"] + rolls] { return Met()["Roll"] >= end; });
}

// Plays until `hasEnough` returns true, and then until nothing happens on the board and all checks succeed.
void Bot::PlayUntil(const std::function<bool()>& hasEnough) {
  ExplainErrors([&] {
    bool& isLeaving = BotMind::IsLeaving;
    isLeaving = hasEnough();
    // CheckWhatIsShown returns false if something still happens on the board, or begins to happen during the check.
    while (!isLeaving || !_referee.CheckWhatIsShown()) {
      TakeTurn();
      if (!isLeaving) isLeaving = hasEnough();
    }
    _referee.CheckServer();
  });
}

void Bot::StopAt(const std::function<bool()>& isThere) {
  ExplainErrors([&] {
    BotMind::IsLeaving = false;
    while (!isThere()) TakeTurn();
  });
}

// Calls the function. If it throws an error, adds what somebody needs to find the fault.
void Bot::ExplainErrors(const std::function<void()>& play) {
  try {
    play();
  } catch (const std::exception& error) {
    // tools/hunt prints only what stands before the empty line.
    throw Framework::Error(
        fmt::format("Seed {}, roll {}: {}\n\n{}", _options.Seed, Met()["Roll"], error.what(), DescribeGame()));
  }
}

// Describes the game at this moment: which habit has acted last, all objects on the screen, and the last lines of the
// log.
std::string Bot::DescribeGame() const {
  std::string text;
  if (_lastToPlay) text = fmt::format("The last habit to play was {}.\n", Framework::TypeName(typeid(*_lastToPlay)));
  if (!Habit::Game().Application) return text;

  Engine::Scope* const scope = CurrentScope();
  const auto* const log = scope ? scope->TryResolve<LocalCrashReporter>() : nullptr;
  const std::deque<std::string> lines = log ? log->Lines : std::deque<std::string>();
  return text + fmt::format("{}\n{}", Engine::Player::Tree(), fmt::join(lines, "\n"));
}

double Bot::SecondsPlayed() const {
  return _secondsOfEarlierRuns + Engine::Time::UnscaledNow();
}

// Looks at the screen, does one thing, and waits a moment.
void Bot::TakeTurn() {
  for (const Known& habit : _habits) {
    // From now on, what belongs to an open feature should happen some day.
    if (IsOpen(habit)) {
      for (const std::string_view what : habit.Kind.Expects) BotMind::Met.Expect(what);
    }
    habit.Way->Watch();
  }

  // Count the states of the game, such as the board and the base, when the bot comes there.
  const IState* const state = Habit::Game().Get<GameStateMachineModel>().State();
  if (state && state != _state) BotMind::Met.Add(state->Name());
  _state = state;

  // End the time in which the shop doesn't answer: see CloseGame.
  if (SecondsPlayed() > _shopAnswersAt) Habit::Game().Play.Services.Http.Holds.clear();

  // If something looks wrong, a screen may just be opening. So only look again after a second.
  const Sight sight;
  _referee.Watch(sight);
  if (_referee.IsPuzzled()) {
    Wait(1);
    return;
  }

  // After many turns without a roll, the bot stops disturbing the game, and only answers what is shown.
  ++_turnsSinceRoll;
  const bool isQuiet = _turnsSinceRoll > TurnsOfMischief;
  const bool hasActed = !isQuiet && (TryRestart(sight) || TryMischief(sight));
  if (!hasActed) PlayHabits(sight);
  Wait(_options.IsCalm ? 0.15 : Between(0, 0.5));
}

// Returns true if the player has reached the feature of this habit.
bool Bot::IsOpen(const Known& habit) const {
  return habit.Kind.Feature.empty() || LocalGame::IsFeatureOpen(User(), habit.Kind.Feature);
}

// Asks all habits whether this is a bad moment to close the game. Any other moment is tried too, but rarely.
Habit::Moment Bot::MomentToClose(const Sight& sight) const {
  for (const Known& habit : _habits) {
    const Moment moment = habit.Way->MomentToRestart(sight);
    if (moment.Rarity > 0) return moment;
  }
  return {"RestartAnywhere", 600};
}

// Decides for how long the player is away.
Bot::Absence Bot::DrawAbsence() {
  if (OneIn(12)) return {"AwayForDays", 10 * 86'400};
  if (OneIn(6)) return {"AwayForHours", 12 * 3'600};
  return {"AwayForMinutes", 600};
}

// Now and then closes the game and opens it again, or uses another window for a while. Returns true if it has done so.
bool Bot::TryRestart(const Sight& sight) {
  if (!_options.Restarts || BotMind::IsLeaving || _options.IsCalm) return false;
  const Moment moment = MomentToClose(sight);

  // When the game has been closed at such a moment before, there is only one restart until the next roll. Otherwise
  // nobody would notice a game that hangs, because each restart lets it go on.
  const bool hasJustRestarted = Met()[moment.Name] > 0 && _rollOfLastRestart == Met()["Roll"];
  if (IsPatient() || hasJustRestarted) return false;
  if (!Fancies(moment.Name, moment.Rarity)) return false;
  _rollOfLastRestart = Met()["Roll"];

  const Absence absence = DrawAbsence();
  const bool looksAway = Fancies("LookedAway", 4);
  const bool kills = !looksAway && Fancies("Killed", 3);
  // A game that is killed loses what the server doesn't know yet. That is no fault, so wait until it knows everything.
  if (kills) Habit::Game().WaitForServer();

  _referee.BeforeRestart();
  for (const Known& habit : _habits) habit.Way->BeforeRestart();
  _actions.clear();
  const std::chrono::seconds time(Below(absence.MostSeconds));
  if (looksAway) {
    LookAway(time);
  } else {
    CloseGame(time, kills);
  }
  Attach();
  BotMind::Met.Add(moment.Name);
  BotMind::Met.Add(absence.Name);
  return true;
}

// Closes or kills the game, and starts it again after the given time.
void Bot::CloseGame(std::chrono::seconds time, bool kills) {
  _secondsOfEarlierRuns = SecondsPlayed();
  SteppedGame& game = Habit::Game();
  if (kills) {
    game.Kill();
    BotMind::Met.Add("Killed");
  } else {
    game.Quit();
  }
  game.Play.Pass(time);

  // Sometimes the shop doesn't answer for a while after the start. Purchases that are still open must wait for it.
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

// Lets the player use another window for this time, while the game stays open.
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

// Lets the player use another window for more than a minute. The game then reloads when they come back.
void Bot::LookAway(std::chrono::seconds time) {
  LeaveWindow(std::chrono::seconds(61) + time);
  Habit::Game().WaitUntilPlaying();
  BotMind::Met.Add("LookedAway");
}

// Now and then does something that a game must survive. Returns true if the bot has done so.
bool Bot::TryMischief(const Sight& sight) {
  if (IsPatient()) return false;
  return TryBackKey() || TryGlance() || TryCutConnection() || TryAnyButton(sight) || TryWildTapping(sight);
}

// Presses the back key, whatever the game shows.
bool Bot::TryBackKey() {
  if (!Fancies("BackKey", 40)) return false;
  BotMind::Met.Add("BackKey");
  const BackButtonStackResolver& screens = ScreenContext::Current().BackButton;
  const IBackButtonHandler* const last = screens.Handlers().empty() ? nullptr : screens.Handlers().back();
  Back();

  // The key may have closed a screen that was just opening. The game then no longer has to show it: see MustTell.
  const bool hasClosedScreen = last && !screens.Has(*last);
  if (hasClosedScreen) BotMind::Untold.clear();
  return true;
}

// Uses another window for less than a minute, so that the game doesn't reload.
bool Bot::TryGlance() {
  if (!Fancies("GlancedAway", 200)) return false;
  BotMind::Met.Add("GlancedAway");
  LeaveWindow(std::chrono::seconds(Below(55)));
  return true;
}

// Cuts the connection to the server. The client has to reconnect by itself.
bool Bot::TryCutConnection() {
  // The client logs an error if the connection is cut while it signs in, so only do it afterwards.
  const bool isConnected = Habit::Game().Get<Network::NetworkModel>().UserPeer.IsConnected().Value();
  if (!isConnected || !Fancies("ConnectionLost", 200)) return false;
  BotMind::Met.Add("ConnectionLost");
  Habit::Game().Play.Services.Game.Cut();
  return Wait(0.5);
}

// Presses a button, whatever it does.
bool Bot::TryAnyButton(const Sight& sight) {
  // In the window for languages, this could change the language. The habits know only the English texts.
  if (!Fancies("AnyButton", 25) || sight.Find("LanguageWindow")) return false;
  const std::vector<const Engine::Object*> buttons = sight.Buttons();
  if (buttons.empty() || !Press(buttons[Below(buttons.size())])) return false;
  BotMind::Met.Add("AnyButton");
  return true;
}

// Taps the screen quickly, many times and in many places.
bool Bot::TryWildTapping(const Sight& sight) {
  // Chance cards are tapped more often, and counted apart.
  const bool isOnCard = sight.Find("ChanceDialog");
  const std::string_view name = isOnCard ? "WildTappingOnCard" : "WildTapping";
  if (!Fancies(name, isOnCard ? 25 : 150)) return false;

  // Most buttons are near the vertical line in the middle, so most taps stay close to it.
  const double maxDistance = OneIn(3) ? 0.5 : 0.25;
  for (int taps = 10 + Below(30); taps > 0; --taps) {
    const Engine::Vector2 screen = Engine::Screen::Extent();
    const double x = Between(0.5 - maxDistance, 0.5 + maxDistance);
    const double y = Between(0, 1);
    const int framesHeld = Below(2);
    Habit::Game().Player.ClickAt({static_cast<float>(x * screen.X), static_cast<float>(y * screen.Y)}, framesHeld);
  }
  BotMind::Met.Add(name);
  return true;
}

// Lets a habit act. Returns true if it has pressed something or waited: time has then passed in the game.
bool Bot::LetAct(const Known& habit, bool (Habit::*function)(const Sight&), const Sight& sight) {
  const auto frame = Engine::Time::Frame();
  ((*habit.Way).*function)(sight);
  const bool hasActed = Engine::Time::Frame() != frame;
  if (hasActed) _lastToPlay = habit.Way.get();
  return hasActed;
}

// Answers what is shown. If nothing is, visits a feature or rolls.
void Bot::PlayHabits(const Sight& sight) {
  for (const Known& habit : _habits) {
    if (LetAct(habit, &Habit::Answer, sight)) return;
  }

  // Nothing has to be answered. Wait if something is still moving on the board.
  if (BotMind::IsLeaving || !_referee.IsAtRest()) return;
  if (!_options.IsCalm && OneIn(5)) return CheckGame();

  // Between two rolls, the bot visits only a few features.
  const int roll = Met()["Roll"];
  if (roll != _rollOfLastVisit) _visits = 0;
  _rollOfLastVisit = roll;

  // The last habit is the one that rolls. Of the others, another one is asked first each time.
  const std::size_t others = _habits.size() - 1;
  const std::size_t first = Below(others);
  const bool mayVisit = !_options.IsCalm && _visits < MostVisits;
  for (std::size_t i = 0; i < others && mayVisit; ++i) {
    const Known& habit = _habits[(first + i) % others];
    if (IsOpen(habit) && LetAct(habit, &Habit::Enter, sight)) {
      ++_visits;
      return;
    }
  }
  LetAct(_habits.back(), &Habit::Enter, sight);
}

// Checks what the board shows. Does so less often for the server, because that takes longer.
void Bot::CheckGame() {
  _referee.CheckWhatIsShown();
  if (OneIn(3)) _referee.CheckServer();
}

}  // namespace Zendrik::Game
