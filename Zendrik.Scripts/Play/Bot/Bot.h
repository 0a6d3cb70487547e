#pragma once

#include <functional>
#include <optional>

#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/Bot/Referee.h"

// An impatient player of the whole client, who only presses what is on the screen: they look into every feature that is
// open, press the back key or any button, drum on the glass, lose the connection, close or kill the game or look away
// at bad moments, and stay away for hours or days. What they have never tried, they try soon.
//
//   SteppedGame game(folder, luck);
//   Bot bot(game, {.Seed = 1});
//   bot.Play(2000);   // throws for an error in the log, a game that hangs, and all that the Referee finds
//
// How each feature is played stands in its Habit.
namespace Zendrik::Game {

class IState;

struct BotOptions {
  unsigned Seed = 1;
  bool Restarts = true;
  bool IsCalm = false;  // only rolls, and answers what comes up
  // No two frames take the same time: 4 to 150 ms, and one in a hundred up to 3 s. Else they take what the game's
  // player gives them.
  bool HasUnevenFrames = false;
};

class Bot : BotMind, Habit {
 public:
  // Starts the game, unless it runs.
  Bot(SteppedGame& game, BotOptions options);
  ~Bot() override;

  // At least so many more. Both end with the board at rest, and checked.
  void Play(int rolls);
  void PlayUntil(const std::function<bool()>& hasEnough);
  // Stops wherever that is.
  void StopAt(const std::function<bool()>& isThere);

  const Experience& Met() const { return BotMind::Met; }
  // Of the game's own time, without that which passes while the bot is away.
  double SecondsPlayed() const;

 private:
  struct Known {
    const HabitKind& Kind;
    std::unique_ptr<Habit> Way;
  };

  void Explained(const std::function<void()>& play);
  void Attach();
  void OnMade(const Shared::ActionDescription& action, Shared::IUser& user);
  void TakeTurn();
  bool IsOpen(const Known& habit) const;
  bool TryRestart(const Sight& sight);
  void CloseGame(std::chrono::seconds time, bool kills);
  void LeaveWindow(std::chrono::seconds time);
  void LookAway(std::chrono::seconds time);
  bool TryMischief(const Sight& sight);
  bool TryHabits(const Sight& sight);
  bool TryChecks();

  const BotOptions _options;
  std::vector<Known> _habits;
  Referee _referee;
  std::vector<Framework::Subscription> _actions;
  const IState* _state = nullptr;
  const Habit* _lastToPlay = nullptr;
  double _secondsOfEarlierRuns = 0, _shopAnswersAt = 0;
  int _turnsSinceRoll = 0, _rollOfLastRestart = 0, _rollOfLastVisit = -1, _visits = 0;
};

}  // namespace Zendrik::Game
