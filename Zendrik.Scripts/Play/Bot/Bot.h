#pragma once

#include <functional>
#include <optional>
#include <random>

#include "Zendrik.Scripts/Play/Bot/Referee.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"

// An impatient player of the whole client, who only presses what is on the screen: they change their bet, skip, hold
// the button for auto roll, press the back key, drum on the glass, close the game at bad moments and come back when
// they have energy again. What they have never tried, they try soon.
//
//   SteppedGame game(folder, luck);
//   Bot bot(game, {.Seed = 1});
//   bot.Play(2000);   // throws for an error in the log, a board that hangs, and all that the Referee finds
//
// A new screen that waits for the player needs a line in Bot::AnswerScreen.
namespace Zendrik::Game {

class Sight;

struct BotOptions {
  unsigned Seed = 1;
  bool Restarts = true;
};

class Bot {
 public:
  // Starts the game.
  Bot(SteppedGame& game, BotOptions options);

  // At least so many more. Both end with the board at rest, and checked.
  void Play(int rolls);
  void PlayUntil(const std::function<bool()>& hasEnough);

  const Experience& Met() const { return _met; }
  // Of the game's own time, without that which passes while the bot is away.
  double SecondsPlayed() const;

 private:
  void TakeTurn();
  bool IsPatient() const;
  bool TryRestart(const Sight& sight);
  bool TryMischief(const Sight& sight);
  bool AnswerScreen(const Sight& sight);
  void AnswerCard(const Sight& sight);
  void WatchRoll(const Sight& sight);
  void StartRoll(const Sight& sight);
  void WaitForEnergy();

  // False where it is not shown, or is covered.
  bool Press(const Engine::Object* object, double seconds = 0);
  void Wait(double seconds);
  int FramesOf(double seconds) const;

  double Between(double least, double most) { return least + (most - least) * _random() / _random.max(); }
  bool OneIn(unsigned count) { return _random() % count == 0; }
  // One time in so many, and at once for what has never happened.
  bool Fancies(Happening what, unsigned count) { return _met[what] == 0 || OneIn(count); }
  // Whether it is the first; by chance, once both have happened.
  bool Prefers(Happening one, Happening other);

  SteppedGame& _game;
  const BotOptions _options;
  std::mt19937 _random;
  Experience _met;
  std::optional<Referee> _referee;
  double _secondsOfEarlierRuns = 0;
  int _rollOfLastRestart = 0;
  bool _isLeaving = false;
};

}  // namespace Zendrik::Game
