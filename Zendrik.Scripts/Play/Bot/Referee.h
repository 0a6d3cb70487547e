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

class BotSight;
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
  void AfterGameAction(std::string_view id);
  // Must be called often, between frames.
  void Watch(const BotSight& sight);
  // Perhaps a screen is just opening or closing, so call Watch again after a second.
  bool SeesOddity() const { return _secondsOfOddity > 0; }

  // Returns true if the player is on the board and can roll: nothing is moving, and no screen is open.
  bool IsAtRest() const;

  // Throws an error if the board shows something wrong for more than a few seconds. Returns false if the board isn't at
  // rest, so that nothing can be checked.
  bool CheckWhatIsShown();
  // Throws an error if client and server have different states of the player for more than a few seconds.
  void CheckServer();

 private:
  int Grades() const;
  // The next four return an empty text if everything is right.
  std::string WhatIsShownWrongly() const;
  std::string WrongLabel(const BotSight& sight) const;
  std::string MissingScreen(const BotSight& sight) const;
  std::string FaultOnBoard() const;
  void CheckProgress(const BotSight& sight);
  void CheckButtons(const BotSight& sight);
  bool CanPressRoll() const;
  void CheckLooks(const BotSight& sight);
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

// Names the first difference, or returns an empty text. The clocks of client and server may differ.
std::string DifferenceOfStates(const Shared::IUser& client, const Shared::IUser& server);

}  // namespace Zendrik::Game
