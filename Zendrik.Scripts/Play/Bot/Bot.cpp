#include "Zendrik.Scripts/Play/Bot/Bot.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Engine/Application/Screen.h"
#include "Engine/Frames/Time.h"
#include "Engine/Log/Log.h"
#include "LocalGame/NewPlayer.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

// How many features the bot visits between two rolls. Without this limit it would never roll again, because it always
// wants to visit features in which something hasn't happened yet.
constexpr int MostVisits = 2;
// After this many turns without a roll, the bot no longer disturbs the game. Otherwise it might go on restarting and
// pressing any button for ever, and nobody would notice that the game hangs.
constexpr int TurnsOfMischief = 400;

}  // namespace

// The bot plays the game to find faults, and has a habit for each feature, which says how to play it. The bot derives
// from BotMind, the data that all habits share, and from Habit, so that it can use functions such as Press.
Bot::Bot(SteppedGame& game, BotOptions options)
    : BotMind{.Game = game, .Random = std::mt19937(options.Seed), .OnlyRolls = options.OnlyRolls},
      Habit(static_cast<BotMind&>(*this)),
      _options(options),
      _referee(*this) {
  for (const HabitKind* kind : HabitKind::All()) _habits.push_back({*kind, kind->Make(*this)});
  ExpectCommonEvents();  // a long run fails if one of these never happens to the bot, such as a lost connection
  if (options.HasUnevenFrames) MakeFramesUneven();
  _log = Engine::Log::Written().Listen(Framework::On<&Bot::OnLogged>(this));
  if (!game.Application) game.Start();
  FollowGame();  // the bot hears of each action that the game makes
}

// Names the things that must happen to each bot some day, whichever features it plays.
void Bot::ExpectCommonEvents() {
  for (const char* what : {"BackKey", "AnyButton", "WildTapping", "ConnectionLost", "GlancedAway", "LookedAway",
                           "Killed", "SlowShop", "HudCompared", "ServerCompared"})
    BotMind::EventCounts.Expect(what);
}

void Bot::MakeFramesUneven() {
  Habit::Game().Player.DrawFrameTime = [this] {
    const bool isLong = OneIn(100);
    return std::chrono::milliseconds(isLong ? 500 + RandomBelow(2501) : 4 + RandomBelow(147));
  };
}

Bot::~Bot() {
  Habit::Game().Player.DrawFrameTime = nullptr;
}

// Called when the bot begins to play, and at the end of LeaveAndReturn.
void Bot::FollowGame() {
  // OnMade is called after each action that the game makes, such as a roll.
  for (const Shared::ActionDescription& action : User().Metadata().Actions) {
    _actions.push_back(action.OnMade.Listen(Framework::On<&Bot::OnMade>(this)));
  }

  // Check that the game has lost nothing while it was closed, such as an upgrade or a roll. The referee checks the
  // whole game, and each habit the one feature that it plays.
  _referee.AfterLaunch();
  for (const Known& habit : _habits) habit.Instance->AfterLaunch();
}

// All errors are faults but one: the configuration may name something that the game's files can't show yet. The game
// leaves that out, or shows it plainly.
void Bot::OnLogged(const Engine::LogEntry& entry) {
  const bool lacksLook = entry.Missing && *entry.Missing == typeid(ViewDescription);
  if (!lacksLook) return;
  std::erase(Habit::Game().Player.Errors, entry.Text);
  CountEvent("MissingLook");
}

void Bot::OnMade(const Shared::ActionDescription& action, Shared::IUser&) {
  _referee.AfterGameAction(action.Id());
  if (action.Id() == "dice_roll") _turnsSinceRoll = 0;
  for (const Known& habit : _habits) habit.Instance->AfterGameAction(action.Id());
}

void Bot::Play(int rolls) {
  PlayUntil([this, end = HowOften("Roll") + rolls] { return HowOften("Roll") >= end; });
}

void Bot::PlayUntil(const std::function<bool()>& hasEnough) {
  ExplainErrors([&] {
    BotMind::HasPlayedEnough = hasEnough();
    while (!BotMind::HasPlayedEnough) {
      TakeTurn();
      BotMind::HasPlayedEnough = hasEnough();
    }

    // HasPlayedEnough now keeps the bot from doing more than closing what is open. As long as something is still
    // happening in the game, CheckWhatIsShown returns false.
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

void Bot::ExplainErrors(const std::function<void()>& play) {
  try {
    play();
  } catch (const std::exception& error) {
    // When many bots play (tools/hunt), only the text before the empty line is printed for each fault.
    throw Framework::Error(
        fmt::format("Seed {}, roll {}: {}\n\n{}", _options.Seed, HowOften("Roll"), error.what(), DescribeGame()));
  }
}

// This is printed with the fault that the bot has found: which part of the bot has pressed something last, all objects
// on the screen (Tree), and the game's log. A habit is the part of the bot that plays one feature, such as the store.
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

void Bot::ExpectEventsOf(const Known& habit) {
  for (const std::string_view what : habit.Kind.Expects) BotMind::EventCounts.Expect(what);
}

void Bot::CountState() {
  const IState* const state = Habit::Game().Get<GameStateMachineModel>().State();
  if (state && state != _state) CountEvent(state->Name());
  _state = state;
}

void Bot::NoteWhatHappens() {
  for (const Known& habit : _habits) {
    // A habit plays one feature, such as the store, and lists what must happen there some day. Once the bot has come
    // far enough to use the feature, it is a fault if one of these events never happens.
    if (IsOpen(habit)) ExpectEventsOf(habit);
    habit.Instance->Watch();  // lets the habit count what it sees, such as a fight
  }
  CountState();  // counts how often the bot comes to the board, to the base and so on
}

void Bot::TakeTurn() {
  NoteWhatHappens();
  TryEndSlowShop();  // now and then, the bot keeps the shop from answering for a while; this ends it

  // What looks wrong may just be a screen that is opening. If it goes on, the referee throws an error.
  const BotSight sight;
  _referee.Watch(sight);
  if (_referee.SeesOddity()) {
    Wait(1);
    return;
  }

  ++_turnsSinceRoll;  // OnMade sets it to 0 at each roll
  // Now and then, the bot disturbs the game, for example by a restart.
  if (!TryDisturb(sight)) PlayHabits(sight);
  Wait(_options.OnlyRolls ? 0.15 : RandomBetween(0, 0.5));
}

bool Bot::TryDisturb(const BotSight& sight) {
  const bool hasRolledLately = _turnsSinceRoll <= TurnsOfMischief;
  return hasRolledLately && (TryRestart(sight) || TryMischief(sight));
}

bool Bot::IsOpen(const Known& habit) const {
  return habit.Kind.Feature.empty() || LocalGame::IsFeatureOpen(User(), habit.Kind.Feature);
}

// A Moment is, for example, a fight, and says how rarely the bot closes the game in the middle of it.
Habit::Moment Bot::CurrentMoment(const BotSight& sight) const {
  for (const Known& habit : _habits) {
    const Moment moment = habit.Instance->MomentToRestart(sight);
    const bool isSpecial = moment.Rarity > 0;
    if (isSpecial) return moment;
  }
  return {"RestartAnywhere", 600};  // at any other time, the bot closes the game in one of 600 turns
}

Bot::Absence Bot::DrawAbsence() {
  if (OneIn(12)) return {"AwayForDays", 10 * 86'400};
  if (OneIn(6)) return {"AwayForHours", 12 * 3'600};
  return {"AwayForMinutes", 600};
}

// Now and then, the bot closes the game at a bad moment, to find faults. If the Rarity of a fight is 20, it does so in
// one of 20 turns during a fight.
bool Bot::WantsToCloseAt(const Moment& moment) {
  // If the game hangs, many restarts could hide the fault. So the bot restarts only once between two rolls of the dice.
  // The first restart at each kind of moment, such as a fight, is always allowed: there are too few kinds to do harm.
  const bool hasRestartedSinceRoll = _rollOfLastRestart == HowOften("Roll");
  const int restartsAtSuchMoment = HowOften(moment.Name);  // TryRestart counts them
  if (hasRestartedSinceRoll && restartsAtSuchMoment > 0) return false;
  return WantsToTry(moment.Name, /*oneIn=*/moment.Rarity);
}

// The bot likes to close the game at a bad moment, such as the middle of a fight, because a fault may hide there.
bool Bot::TryRestart(const BotSight& sight) {
  if (!_options.Restarts || !MayDisturbGame()) return false;
  const Moment moment = CurrentMoment(sight);
  if (!WantsToCloseAt(moment)) return false;
  _rollOfLastRestart = HowOften("Roll");  // WantsToCloseAt allows one restart between two rolls of the dice
  LeaveAndReturn();
  CountEvent(moment.Name);
  return true;
}

void Bot::LeaveAndReturn() {
  const Absence absence = DrawAbsence();
  const bool usesAnotherWindow = WantsToTry("LookedAway", /*oneIn=*/4);
  const bool kills = !usesAnotherWindow && WantsToTry("Killed", /*oneIn=*/3);
  // A game that is killed may lose what the server doesn't know yet. So wait until the server knows everything.
  if (kills) Habit::Game().WaitForServer();

  // In either case, the game loads anew when the player comes back (see LookAway). So the referee and the habits note
  // what it must not lose, such as an upgrade, and FollowGame lets them check it.
  _referee.BeforeRestart();
  for (const Known& habit : _habits) habit.Instance->BeforeRestart();
  _actions.clear();  // stops listening to the actions of this run
  if (_options.OnLeave) _options.OnLeave();

  const std::chrono::seconds time(RandomBelow(absence.MostSeconds));
  if (usesAnotherWindow) {
    LookAway(time);
  } else {
    CloseGameFor(time, kills);
  }
  FollowGame();
  CountEvent(absence.Name);
}

void Bot::CloseGameFor(std::chrono::seconds timeAway, bool kills) {
  _secondsOfEarlierRuns = SecondsPlayed();  // the game's own clock begins at 0 again
  SteppedGame& game = Habit::Game();
  if (kills) {
    game.Kill();
    CountEvent("Killed");
  } else {
    game.Quit();
  }
  game.Play.Pass(timeAway);
  TryBeginSlowShop();  // sometimes, the shop doesn't answer at first when the game starts
  game.Start();
}

// Now and then, keeps the shop from answering until 5 to 40 seconds after the game has started.
void Bot::TryBeginSlowShop() {
  // The bot may have closed the game while the shop still didn't answer. What was asked then is answered first.
  LocalServer::LocalServices& services = Habit::Game().Play.Services;
  LetShopAnswer();
  services.Serve();

  if (!WantsToTry("SlowShop", /*oneIn=*/4)) return;
  CountEvent("SlowShop");
  services.Http.Holds = "/shop/";  // requests to addresses that begin like this get no answer
  const double secondsUntilAnswer = RandomBetween(5, 40);
  _shopAnswersAt = _secondsOfEarlierRuns + secondsUntilAnswer;  // TryEndSlowShop compares this with SecondsPlayed
}

void Bot::LetShopAnswer() {
  Habit::Game().Play.Services.Http.Holds.clear();
}

void Bot::TryEndSlowShop() {
  if (SecondsPlayed() > _shopAnswersAt) LetShopAnswer();
}

// As if the player used another app for this time.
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

// After more than a minute, the game reloads when the player comes back.
void Bot::LookAway(std::chrono::seconds time) {
  LeaveWindow(std::chrono::seconds(61) + time);
  Habit::Game().WaitUntilPlaying();
  CountEvent("LookedAway");
}

bool Bot::TryMischief(const BotSight& sight) {
  if (!MayDisturbGame()) return false;  // during every third roll, the bot only watches
  return TryBackKey() || TryGlance() || TryCutConnection() || TryAnyButton(sight) || TryWildTapping(sight);
}

bool Bot::TryBackKey() {
  if (!WantsToTry("BackKey", /*oneIn=*/40)) return false;
  CountEvent("BackKey");
  const BackButtonStackResolver& screens = ScreenContext::Current().BackButton;
  const IBackButtonHandler* const last = screens.Handlers().empty() ? nullptr : screens.Handlers().back();
  Back();

  // MustBeShown lists screens that the game must still show. The key may have closed any of them before the bot could
  // see it, so don't expect them any more.
  const bool hasClosedScreen = last && !screens.Has(*last);
  if (hasClosedScreen) BotMind::MustBeShown.clear();
  return true;
}

// After less than a minute, the game goes on without reloading.
bool Bot::TryGlance() {
  if (!WantsToTry("GlancedAway", /*oneIn=*/200)) return false;
  CountEvent("GlancedAway");
  LeaveWindow(std::chrono::seconds(RandomBelow(55)));
  return true;
}

// The client has to reconnect by itself.
bool Bot::TryCutConnection() {
  // The client logs an error if the connection is cut while it signs in.
  const bool isConnected = Habit::Game().Get<Network::NetworkModel>().UserPeer.IsConnected().Value();
  if (!isConnected || !WantsToTry("ConnectionLost", /*oneIn=*/200)) return false;
  CountEvent("ConnectionLost");
  Habit::Game().Play.Services.Game.Cut();
  return Wait(0.5);
}

bool Bot::TryAnyButton(const BotSight& sight) {
  if (!WantsToTry("AnyButton", /*oneIn=*/25)) return false;
  if (sight.Find("LanguageWindow")) return false;  // it could change the language, and the bot knows only English
  const std::vector<const Engine::Object*> buttons = sight.Buttons();
  if (buttons.empty() || !Press(buttons[RandomBelow(buttons.size())])) return false;
  CountEvent("AnyButton");
  return true;
}

// Now and then, the bot taps the screen quickly in many places. It does so more often while the game asks the player
// something by a chance card (ChanceDialog), because such a card is only open for a short time.
bool Bot::TryWildTapping(const BotSight& sight) {
  const bool isOnCard = sight.Find("ChanceDialog");
  const std::string_view name = isOnCard ? "WildTappingOnCard" : "WildTapping";
  if (!WantsToTry(name, /*oneIn=*/isOnCard ? 25 : 150)) return false;

  // Most buttons are near the vertical line in the middle, so most taps stay close to it.
  const double maxDistance = OneIn(3) ? 0.5 : 0.25;
  for (int taps = 10 + RandomBelow(30); taps > 0; --taps) {
    const Engine::Vector2 screen = Engine::Screen::Extent();
    const double x = RandomBetween(0.5 - maxDistance, 0.5 + maxDistance);
    const double y = RandomBetween(0, 1);
    const int framesHeld = RandomBelow(2);
    Habit::Game().Player.ClickAt({static_cast<float>(x * screen.X), static_cast<float>(y * screen.Y)}, framesHeld);
  }
  CountEvent(name);
  return true;
}

// A habit plays one feature, such as the store. `function` is ActOnScreen, which presses something on an open screen of
// this feature, or ActOnBoard, which opens the feature.
bool Bot::LetAct(const Known& habit, bool (Habit::*function)(const BotSight&), const BotSight& sight) {
  const auto frame = Engine::Time::Frame();
  std::invoke(function, *habit.Instance, sight);

  // The function may return false although it has pressed something. But frames pass in the game whenever a habit
  // presses something or waits.
  const bool hasActed = Engine::Time::Frame() != frame;
  if (hasActed) _lastToPlay = habit.Instance.get();
  return hasActed;
}

// A habit is the part of the bot that plays one feature, such as the store.
void Bot::PlayHabits(const BotSight& sight) {
  for (const Known& habit : _habits) {
    if (LetAct(habit, &Habit::ActOnScreen, sight)) return;
  }

  // No habit has answered, so no screen is open. If something is still moving on the board, wait for the next turn.
  if (BotMind::HasPlayedEnough || !_referee.IsAtRest()) return;
  if (!_options.OnlyRolls && OneIn(5)) return CheckGame();  // now and then, looks for faults instead of playing
  if (TryVisitFeature(sight)) return;
  LetAct(_habits.back(), &Habit::ActOnBoard, sight);  // the last habit is the one that rolls
}

// A habit plays one feature, such as the store. Lets one of them open its feature, but only twice between two rolls.
bool Bot::TryVisitFeature(const BotSight& sight) {
  // Begin with a random habit, so that each gets its chance. The last habit isn't asked, because it only rolls.
  const std::size_t count = _habits.size() - 1;
  const std::size_t first = RandomBelow(count);

  // After a roll, count the visits anew. _rollBeforeVisits is how often the bot had rolled at the last call.
  const bool hasRolled = HowOften("Roll") != _rollBeforeVisits;
  if (hasRolled) {
    _rollBeforeVisits = HowOften("Roll");
    _visits = 0;
  }
  if (_options.OnlyRolls || _visits >= MostVisits) return false;  // the bot has to roll in between

  for (std::size_t i = 0; i < count; ++i) {
    const Known& habit = _habits[(first + i) % count];
    if (IsOpen(habit) && LetAct(habit, &Habit::ActOnBoard, sight)) {
      ++_visits;
      return true;
    }
  }
  return false;
}

// The second check is made less often, because it takes longer.
void Bot::CheckGame() {
  _referee.CheckWhatIsShown();
  if (OneIn(3)) _referee.CheckServer();
}

}  // namespace Zendrik::Game
