#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Engine {
class Object;
}

namespace Zendrik::Game {

class Sight;
class SteppedGame;
struct BotMind;

// Watches a bot play, and throws an error if something happens that must not happen in any feature:
//
// - The game hangs.
// - The numbers and buttons at the edges of the screen are wrong, or another screen covers them.
// - The hand of the tutorial points at nothing.
// - The player's state in the client differs from that on the server.
// - An upgrade is lost when the game is restarted.
// - The game doesn't show a screen that it must show, such as that of a prize.
//
// The referee itself changes nothing in the game.
class Referee {
 public:
  explicit Referee(BotMind& player);
  ~Referee();

  void BeforeRestart();
  void AfterLaunch();
  void OnAction(std::string_view id);
  // Must be called often, between frames. Throws an error if nothing has happened in the game for minutes, or if there
  // is nothing to press.
  void Watch(const Sight& sight);
  // Returns true if something looks wrong at the moment. Perhaps a screen is just opening or closing, so call Watch
  // again after a second. Watch throws an error if something looks wrong for several seconds.
  bool SeesOddity() const { return _secondsOfOddity > 0; }

  // Returns true if the player is on the board and can roll: nothing is moving, and no screen is open.
  bool IsAtRest() const;

  // Checks that the board shows what the player has, such as their energy. A difference is allowed for a few seconds,
  // because prizes may still be flying to their counters. After that, this throws an error. Returns false if the board
  // isn't at rest, so that nothing can be checked.
  bool CheckWhatIsShown();
  // Checks that client and server have the same state of the player. Waits a few seconds first if they don't.
  void CheckServer();

 private:
  // Returns how many upgrades the player has bought, for all buildings and equipment together. This never gets less.
  int Grades() const;
  // Describes what the board shows wrongly. Returns an empty text if everything is right.
  std::string WhatIsShownWrongly() const;
  std::string WrongLabel(const Sight& sight) const;
  std::string MissingScreen(const Sight& sight) const;
  std::string FaultOnBoard() const;
  void CheckProgress(const Sight& sight);
  void CheckButtons(const Sight& sight);
  bool CanPressRoll() const;
  void CheckLooks(const Sight& sight);
  void ForgetWhatWasShown();

  BotMind& _player;
  SteppedGame& _game;
  Framework::Subscription _frames;
  const void* _state = nullptr;             // the scope of the game's state at the last call of Watch
  int _grades = 0;                          // before the last restart
  double _lastRoll = 0;                     // when the player last rolled
  double _lastProgress = 0;                 // when something last happened in the game
  double _lastButton = 0;                   // when there last was a button to press, or something had happened lately
  std::vector<const Engine::Object*> _hud;  // the screens at the last call of Watch
  int _secondsOfOddity = 0;                 // for how long something has looked wrong
};

// Compares the player's state in the client with that on the server. Returns a text that names the first difference, or
// an empty text if there is none. The clocks of client and server may differ. This doesn't matter, because the function
// compares what both states would be at the same time.
std::string DifferenceOfStates(const Shared::IUser& client, const Shared::IUser& server);

}  // namespace Zendrik::Game
