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

// How many features the bot visits between two rolls. Without this limit it would never roll again, because it always
// wants to visit features in which something hasn't happened yet.
constexpr int MostVisits = 2;
// After this many turns without a roll, the bot only presses what the open screens ask for. Otherwise it might go on
// pressing other buttons and restarting for ever, and nobody would notice that the game hangs.
constexpr int TurnsOfMischief = 400;

}  // namespace

// Creates a habit for each feature, which says how the bot plays it. Starts the game if it isn't running. The bot
// itself derives from Habit too, so that it can use functions such as Press. It also derives from BotMind, the data
// that all of its habits share.
Bot::Bot(SteppedGame& game, BotOptions options)
    : BotMind{.Game = game, .Random = std::mt19937(options.Seed), .OnlyRolls = options.OnlyRolls},
      Habit(static_cast<BotMind&>(*this)),
      _options(options),
      _referee(*this) {
  for (const HabitKind* kind : HabitKind::All()) _habits.push_back({*kind, kind->Make(*this)});
  ExpectCommonEvents();
  if (options.HasUnevenFrames) MakeFramesUneven();
  if (!game.Application) game.Start();
  Attach();
}

// Names the things that must happen to each bot some day, whichever features it plays.
void Bot::ExpectCommonEvents() {
  for (const char* what : {"BackKey", "AnyButton", "WildTapping", "ConnectionLost", "GlancedAway", "LookedAway",
                           "Killed", "SlowShop", "HudCompared", "ServerCompared"})
    BotMind::EventCounts.Expect(what);
}

// Lets the frames take different times: most take 4 to 150 milliseconds, and one in a hundred up to 3 seconds.
void Bot::MakeFramesUneven() {
  Habit::Game().Player.DrawFrameTime = [this] {
    const bool isLong = OneIn(100);
    return std::chrono::milliseconds(isLong ? 500 + Below(2501) : 4 + Below(147));
  };
}

Bot::~Bot() {
  Habit::Game().Player.DrawFrameTime = nullptr;
}

// Lets the bot follow what happens in the game, and checks that nothing was lost since the last time. Called when the
// bot begins to play, and whenever it comes back after it has closed the game or used another window.
void Bot::Attach() {
  // From now on, OnMade is called after each action that the game makes, such as a roll.
  for (const Shared::ActionDescription& action : User().Metadata().Actions) {
    _actions.push_back(action.OnMade.Listen(Framework::On<&Bot::OnMade>(this)));
  }

  // The referee and the habits compare the game with what they have noted before. If something is lost, they throw an
  // error.
  _referee.AfterLaunch();
  for (const Known& habit : _habits) habit.Instance->AfterLaunch();
}

// Is called after each action that the game makes, such as a roll or the claim of a prize.
void Bot::OnMade(const Shared::ActionDescription& action, Shared::IUser&) {
  _referee.OnAction(action.Id());
  if (action.Id() == "dice_roll") _turnsSinceRoll = 0;
  for (const Known& habit : _habits) habit.Instance->OnAction(action.Id());
}

void Bot::Play(int rolls) {
  PlayUntil([this, end = HowOften("Roll") + rolls] { return HowOften("Roll") >= end; });
}

// Plays until `hasEnough` returns true, and then until nothing happens on the board and all checks succeed.
void Bot::PlayUntil(const std::function<bool()>& hasEnough) {
  ExplainErrors([&] {
    BotMind::HasPlayedEnough = hasEnough();
    while (!BotMind::HasPlayedEnough) {
      TakeTurn();
      BotMind::HasPlayedEnough = hasEnough();
    }

    // The bot has played enough. So its habits now only close what is open, until the player is back on the board. As
    // long as something is still happening there, CheckWhatIsShown returns false.
    while (!_referee.CheckWhatIsShown()) TakeTurn();
    _referee.CheckServer();
  });
}

void Bot::StopAt(const std::function<bool()>& isThere) {
  ExplainErrors([&] {
    BotMind::HasPlayedEnough = false;
    while (!isThere()) TakeTurn();
  });
}

// Calls the function. If it throws an error, throws a longer one, which also describes the game at this moment.
void Bot::ExplainErrors(const std::function<void()>& play) {
  try {
    play();
  } catch (const std::exception& error) {
    // When many bots play (tools/hunt), only the text before the empty line is printed for each fault.
    throw Framework::Error(
        fmt::format("Seed {}, roll {}: {}\n\n{}", _options.Seed, HowOften("Roll"), error.what(), DescribeGame()));
  }
}

// Describes the game at this moment: which habit has acted last, all objects on the screen, and the last lines of the
// log.
std::string Bot::DescribeGame() const {
  std::string text;
  if (_lastToPlay) text = fmt::format("The last habit to play was {}.\n", Framework::TypeName(typeid(*_lastToPlay)));
  if (!Habit::Game().Application) return text;  // the game isn't running

  Engine::Scope* const scope = CurrentScope();
  const auto* const log = scope ? scope->TryResolve<LocalCrashReporter>() : nullptr;
  const std::deque<std::string> lines = log ? log->Lines : std::deque<std::string>();
  return text + fmt::format("{}\n{}", Engine::Player::Tree(), fmt::join(lines, "\n"));
}

double Bot::SecondsPlayed() const {
  return _secondsOfEarlierRuns + Engine::Time::UnscaledNow();
}

// Called when the player has reached the feature of this habit. From now on, all that the habit lists in Expects must
// happen to the bot some day, such as "Raid". If something never does, this counts as a fault.
void Bot::ExpectAllOf(const Known& habit) {
  for (const std::string_view what : habit.Kind.Expects) BotMind::EventCounts.Expect(what);
}

// Counts how often the bot comes to each state of the game, such as the board or the base.
void Bot::CountState() {
  const IState* const state = Habit::Game().Get<GameStateMachineModel>().State();
  if (state && state != _state) CountEvent(state->Name());
  _state = state;
}

// Is called in every turn. Counts what has happened in the game since the last turn. A habit is the part of the bot
// that plays one feature, such as the store.
void Bot::NoteWhatHappens() {
  for (const Known& habit : _habits) {
    // Once the player has reached a feature, the bot must some day do all that its habit lists in Expects.
    if (IsOpen(habit)) ExpectAllOf(habit);
    habit.Instance->Watch();
  }
  CountState();  // counts how often the bot comes to the board, to the base and so on
}

// Looks at the screen, does one thing, and waits a moment.
void Bot::TakeTurn() {
  NoteWhatHappens();
  TryEndSlowShop();  // now and then, the bot keeps the shop from answering for a while; this ends it

  // The referee throws an error if something has looked wrong for several seconds. Before that, a screen may just be
  // opening. So do nothing, and look again after a second.
  const Sight sight;
  _referee.Watch(sight);
  if (_referee.SeesOddity()) {
    Wait(1);
    return;
  }

  ++_turnsSinceRoll;  // OnMade sets it to 0 at each roll
  // Now and then, the bot disturbs the game, for example by a restart. Otherwise, it plays like a person.
  if (!TryDisturb(sight)) PlayHabits(sight);
  Wait(_options.OnlyRolls ? 0.15 : Between(0, 0.5));
}

// Now and then disturbs the game, to find faults: restarts it, or presses just any button. Returns true if the bot has
// done so. After many turns without a roll, the bot only presses what the open screens ask for.
bool Bot::TryDisturb(const Sight& sight) {
  const bool hasRolledLately = _turnsSinceRoll <= TurnsOfMischief;
  return hasRolledLately && (TryRestart(sight) || TryMischief(sight));
}

// Returns true if the player has reached the feature of this habit.
bool Bot::IsOpen(const Known& habit) const {
  return habit.Kind.Feature.empty() || LocalGame::IsFeatureOpen(User(), habit.Kind.Feature);
}

// Returns what is happening now, such as a fight, and how often the bot closes the game in the middle of it.
Habit::Moment Bot::CurrentMoment(const Sight& sight) const {
  for (const Known& habit : _habits) {
    const Moment moment = habit.Instance->MomentToRestart(sight);
    const bool isSpecial = moment.Rarity > 0;
    if (isSpecial) return moment;
  }
  return {"RestartAnywhere", 600};  // at any other time, the bot closes the game in one of 600 turns
}

// Decides for how long the player is away.
Bot::Absence Bot::DrawAbsence() {
  if (OneIn(12)) return {"AwayForDays", 10 * 86'400};
  if (OneIn(6)) return {"AwayForHours", 12 * 3'600};
  return {"AwayForMinutes", 600};
}

// Decides whether the bot closes the game now. `moment` is what is happening, such as a fight. If the Rarity of a fight
// is 20, the bot closes the game in one of 20 turns during a fight.
bool Bot::WantsToCloseAt(const Moment& moment) {
  // If the game hangs, a restart may help, and then nobody would notice the fault. So the bot restarts the game only
  // once between two rolls. It makes an exception if it has never done so at such a moment, for example during a fight.
  const bool hasRestartedSinceRoll = _rollOfLastRestart == HowOften("Roll");
  const bool isNewMoment = HowOften(moment.Name) == 0;
  if (hasRestartedSinceRoll && !isNewMoment) return false;
  return WantsToTry(moment.Name, /*oneIn=*/moment.Rarity);
}

// Now and then closes the game and opens it again, or uses another window for a while. Returns true if it has done so.
// The bot likes to do this at a bad moment, such as the middle of a fight, because a fault may hide there.
bool Bot::TryRestart(const Sight& sight) {
  if (!_options.Restarts || !MayDisturb()) return false;
  const Moment moment = CurrentMoment(sight);
  if (!WantsToCloseAt(moment)) return false;
  _rollOfLastRestart = HowOften("Roll");
  LeaveAndReturn();
  CountEvent(moment.Name);
  return true;
}

// Lets the player be away for some minutes, hours or days. Meanwhile they use another window, or the game is closed or
// killed.
void Bot::LeaveAndReturn() {
  const Absence absence = DrawAbsence();
  const bool usesAnotherWindow = WantsToTry("LookedAway", /*oneIn=*/4);
  const bool kills = !usesAnotherWindow && WantsToTry("Killed", /*oneIn=*/3);
  // A game that is killed may lose what the server doesn't know yet. So wait until the server knows everything.
  if (kills) Habit::Game().WaitForServer();

  // Let the referee and the habits note what the game must not lose while the player is away, such as an upgrade. When
  // the player is back, Attach lets them check it.
  _referee.BeforeRestart();
  for (const Known& habit : _habits) habit.Instance->BeforeRestart();
  _actions.clear();  // stops listening to the actions of this run

  const std::chrono::seconds time(Below(absence.MostSeconds));
  if (usesAnotherWindow) {
    LookAway(time);
  } else {
    CloseGame(time, kills);
  }
  Attach();
  CountEvent(absence.Name);
}

// Closes or kills the game, and starts it again after the given time.
void Bot::CloseGame(std::chrono::seconds time, bool kills) {
  _secondsOfEarlierRuns = SecondsPlayed();  // the game's own clock begins at 0 again
  SteppedGame& game = Habit::Game();
  if (kills) {
    game.Kill();
    CountEvent("Killed");
  } else {
    game.Quit();
  }
  game.Play.Pass(time);
  TryBeginSlowShop();  // sometimes, the shop doesn't answer at first when the game starts
  game.Start();
}

// Is called while the game is closed. Sometimes begins a time in which the shop doesn't answer. It lasts until 5 to 40
// seconds after the game has started, and the game must cope with it.
void Bot::TryBeginSlowShop() {
  // The bot may have closed the game while the shop still didn't answer. So first let the shop answer the requests that
  // are waiting.
  LocalServer::LocalServices& services = Habit::Game().Play.Services;
  LetShopAnswer();
  services.Serve();

  if (!WantsToTry("SlowShop", /*oneIn=*/4)) return;
  CountEvent("SlowShop");
  services.Http.Holds = "/shop/";  // requests to addresses that begin like this get no answer
  const double secondsUntilAnswer = Between(5, 40);
  _shopAnswersAt = _secondsOfEarlierRuns + secondsUntilAnswer;  // TryEndSlowShop compares this with SecondsPlayed
}

// Ends the time in which the shop doesn't answer.
void Bot::LetShopAnswer() {
  Habit::Game().Play.Services.Http.Holds.clear();
}

// Is called in every turn. If TryBeginSlowShop has silenced the shop, lets it answer again when the time has come.
void Bot::TryEndSlowShop() {
  if (SecondsPlayed() > _shopAnswersAt) LetShopAnswer();
}

// Lets the player use another window for this time, while the game stays open. As on a phone, the game then loses the
// focus and is paused.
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
  CountEvent("LookedAway");
}

// Now and then does something that the game must cope with, such as cutting the connection. Returns true if the bot has
// done so.
bool Bot::TryMischief(const Sight& sight) {
  if (!MayDisturb()) return false;  // during every third roll, the bot only watches whether everything ends by itself
  return TryBackKey() || TryGlance() || TryCutConnection() || TryAnyButton(sight) || TryWildTapping(sight);
}

// Now and then presses the back key, whatever the game shows. Returns true if the bot has done so.
bool Bot::TryBackKey() {
  if (!WantsToTry("BackKey", /*oneIn=*/40)) return false;
  CountEvent("BackKey");
  const BackButtonStackResolver& screens = ScreenContext::Current().BackButton;
  const IBackButtonHandler* const last = screens.Handlers().empty() ? nullptr : screens.Handlers().back();
  Back();

  // MustBeShown lists screens that the game must still show, such as that of a prize. The key may have closed such a
  // screen before the bot could see it. So don't expect any of them now.
  const bool hasClosedScreen = last && !screens.Has(*last);
  if (hasClosedScreen) BotMind::MustBeShown.clear();
  return true;
}

// Now and then uses another window for less than a minute. The game then goes on without reloading. Returns true if the
// bot has done so.
bool Bot::TryGlance() {
  if (!WantsToTry("GlancedAway", /*oneIn=*/200)) return false;
  CountEvent("GlancedAway");
  LeaveWindow(std::chrono::seconds(Below(55)));
  return true;
}

// Now and then cuts the connection to the server. The client has to reconnect by itself. Returns true if the bot has
// done so.
bool Bot::TryCutConnection() {
  // The client logs an error if the connection is cut while it signs in. So only cut it afterwards.
  const bool isConnected = Habit::Game().Get<Network::NetworkModel>().UserPeer.IsConnected().Value();
  if (!isConnected || !WantsToTry("ConnectionLost", /*oneIn=*/200)) return false;
  CountEvent("ConnectionLost");
  Habit::Game().Play.Services.Game.Cut();
  return Wait(0.5);
}

// Now and then presses a random button, whatever it does. Returns true if the bot has done so.
bool Bot::TryAnyButton(const Sight& sight) {
  if (!WantsToTry("AnyButton", /*oneIn=*/25)) return false;
  if (sight.Find("LanguageWindow")) return false;  // it could change the language, and the bot knows only English
  const std::vector<const Engine::Object*> buttons = sight.Buttons();
  if (buttons.empty() || !Press(buttons[Below(buttons.size())])) return false;
  CountEvent("AnyButton");
  return true;
}

// Now and then taps the screen quickly, many times and in many places. Returns true if the bot has done so.
bool Bot::TryWildTapping(const Sight& sight) {
  // The bot does this more often while a chance card is open, and counts it under another name then.
  const bool isOnCard = sight.Find("ChanceDialog");
  const std::string_view name = isOnCard ? "WildTappingOnCard" : "WildTapping";
  if (!WantsToTry(name, /*oneIn=*/isOnCard ? 25 : 150)) return false;

  // Most buttons are near the vertical line in the middle, so most taps stay close to it.
  const double maxDistance = OneIn(3) ? 0.5 : 0.25;
  for (int taps = 10 + Below(30); taps > 0; --taps) {
    const Engine::Vector2 screen = Engine::Screen::Extent();
    const double x = Between(0.5 - maxDistance, 0.5 + maxDistance);
    const double y = Between(0, 1);
    const int framesHeld = Below(2);
    Habit::Game().Player.ClickAt({static_cast<float>(x * screen.X), static_cast<float>(y * screen.Y)}, framesHeld);
  }
  CountEvent(name);
  return true;
}

// Calls a function of the habit, which is Answer or Enter. Returns true if the habit has pressed something or waited.
bool Bot::LetAct(const Known& habit, bool (Habit::*function)(const Sight&), const Sight& sight) {
  const auto frame = Engine::Time::Frame();
  std::invoke(function, *habit.Instance, sight);

  // Don't rely on what the function returns: if it presses two buttons, and only the first press succeeds, it may
  // return false. But frames pass in the game whenever a habit presses something or waits. `sight` is then out of date.
  const bool hasActed = Engine::Time::Frame() != frame;
  if (hasActed) _lastToPlay = habit.Instance.get();
  return hasActed;
}

// Presses something on the screens that are open. If there are none, opens the screen of a feature, or rolls. A habit
// is the part of the bot that plays one feature, such as the store.
void Bot::PlayHabits(const Sight& sight) {
  for (const Known& habit : _habits) {
    if (LetAct(habit, &Habit::Answer, sight)) return;
  }

  // No screen is open. If something is still moving on the board, wait for the next turn.
  if (BotMind::HasPlayedEnough || !_referee.IsAtRest()) return;
  if (!_options.OnlyRolls && OneIn(5)) return CheckGame();  // now and then, looks for faults instead of playing
  if (TryVisitFeature(sight)) return;
  LetAct(_habits.back(), &Habit::Enter, sight);  // the last habit is the one that rolls
}

// Lets a habit, the part of the bot that plays one feature, open the screen of its feature, such as the store. Returns
// false if no habit wants to, or if the bot has visited enough features since its last roll.
bool Bot::TryVisitFeature(const Sight& sight) {
  // Begin with a random habit, so that each gets its chance. The last habit isn't asked, because it only rolls.
  const std::size_t count = _habits.size() - 1;
  const std::size_t first = Below(count);

  // After each roll, the bot may visit MostVisits features again.
  const bool hasRolled = HowOften("Roll") != _rollBeforeVisits;
  if (hasRolled) {
    _rollBeforeVisits = HowOften("Roll");
    _visits = 0;
  }
  if (_options.OnlyRolls || _visits >= MostVisits) return false;

  for (std::size_t i = 0; i < count; ++i) {
    const Known& habit = _habits[(first + i) % count];
    if (IsOpen(habit) && LetAct(habit, &Habit::Enter, sight)) {
      ++_visits;
      return true;
    }
  }
  return false;
}

// Checks that the board shows the player's state, and now and then that the server has the same state. The second check
// is made less often, because it takes longer.
void Bot::CheckGame() {
  _referee.CheckWhatIsShown();
  if (OneIn(3)) _referee.CheckServer();
}

}  // namespace Zendrik::Game
