#pragma once

#include <functional>
#include <optional>

#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/Bot/Referee.h"

// A program that plays the game like an impatient person, to find faults. It only presses what is on the screen. It
// visits every feature that is open, but also presses the back key or any button, taps the screen wildly, loses the
// connection, and closes the game at bad moments, for minutes or for days. It soon tries what it hasn't done yet.
//
//   SteppedGame game(folder, luck);
//   Bot bot(game, {.Seed = 1});
//   bot.Play(2000);   // throws an error if the game logs one, if it hangs, or if the Referee finds a fault
//
// The bot knows a Habit for each feature, which says how to play it.
namespace Zendrik::Game {

class IState;

struct BotOptions {
  unsigned Seed = 1;       // decides all that the bot does by chance
  bool Restarts = true;    // whether it closes the game and opens it again
  bool OnlyRolls = false;  // if set, it only rolls and answers what is shown
  // If set, the frames take different times: usually 4 to 150 ms, and one in a hundred up to 3 s.
  bool HasUnevenFrames = false;
  // Called whenever the bot is about to close the game, or to leave it alone for so long that it loads anew.
  std::function<void()> OnLeave = nullptr;
};

class Bot : BotMind, Habit {
 public:
  // Starts the game if it isn't running.
  Bot(SteppedGame& game, BotOptions options);
  ~Bot() override;

  // After the rolls, the bot goes back to the board, waits until nothing happens there, and checks the game.
  void Play(int rolls);
  // In the end, the bot goes back to the board and checks the game, as in Play.
  void PlayUntil(const std::function<bool()>& hasEnough);
  // Stops at once, wherever the game is.
  void StopAt(const std::function<bool()>& isThere);

  const Experience& EventCounts() const { return BotMind::EventCounts; }
  // In the game's own time. The time while the game was closed doesn't count.
  double SecondsPlayed() const;

 private:
  struct Known {
    const HabitKind& Kind;
    std::unique_ptr<Habit> Instance;
  };

  struct Absence {
    std::string_view Name;  // under which it is counted in EventCounts
    int MostSeconds;
  };

  void ExpectCommonEvents();
  void MakeFramesUneven();
  void ExplainErrors(const std::function<void()>& play);
  std::string DescribeGame() const;
  void FollowGame();
  void OnLogged(const Engine::LogEntry& entry);
  void OnMade(const Shared::ActionDescription& action, Shared::IUser& user);
  void ExpectEventsOf(const Known& habit);
  void CountState();
  void NoteWhatHappens();
  void TakeTurn();
  bool IsOpen(const Known& habit) const;

  Moment CurrentMoment(const BotSight& sight) const;
  bool WantsToCloseAt(const Moment& moment);
  Absence DrawAbsence();
  bool TryRestart(const BotSight& sight);
  void LeaveAndReturn();
  void CloseGameFor(std::chrono::seconds timeAway, bool kills);
  void TryBeginSlowShop();
  void LetShopAnswer();
  void TryEndSlowShop();
  void LeaveWindow(std::chrono::seconds time);
  void LookAway(std::chrono::seconds time);

  bool TryDisturb(const BotSight& sight);
  bool TryMischief(const BotSight& sight);
  bool TryBackKey();
  bool TryGlance();
  bool TryCutConnection();
  bool TryAnyButton(const BotSight& sight);
  bool TryWildTapping(const BotSight& sight);

  bool LetAct(const Known& habit, bool (Habit::*function)(const BotSight&), const BotSight& sight);
  void PlayHabits(const BotSight& sight);
  bool TryVisitFeature(const BotSight& sight);
  void CheckGame();

  const BotOptions _options;
  std::vector<Known> _habits;
  Referee _referee;
  std::vector<Framework::Subscription> _actions;
  Framework::Subscription _log;
  const IState* _state = nullptr;
  const Habit* _lastToPlay = nullptr;
  double _secondsOfEarlierRuns = 0;
  double _shopAnswersAt = 0;  // in SecondsPlayed; until then, the shop doesn't answer
  int _turnsSinceRoll = 0;
  int _rollOfLastRestart = 0;  // how often the bot had rolled when it last restarted the game
  // How many features the bot has visited since its last roll, and how often it had rolled then.
  int _visits = 0, _rollBeforeVisits = 0;
};

}  // namespace Zendrik::Game
