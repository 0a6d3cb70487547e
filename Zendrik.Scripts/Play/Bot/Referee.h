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

// Watches somebody play, and throws for what must not happen in any feature: that the game hangs, that the HUD differs
// from the state or lies under other screens, that the guide points at nothing, that the state differs from the
// server's, that a restart loses an upgrade, or that the end of a fight or a prize isn't shown. It changes nothing.
class Referee {
 public:
  explicit Referee(BotMind& player);
  ~Referee();

  void BeforeRestart();
  void AfterLaunch();
  void OnAction(std::string_view id);
  // Between frames, and often. Throws when the game has not got on for minutes, or leaves nothing to press.
  void Watch(const Sight& sight);
  // Something looks wrong, but may only be coming or going. Watch again in a second: it throws for what stays.
  bool IsPuzzled() const { return _secondsOfOddity > 0; }

  // On the board, where nothing is playing and nothing is open.
  bool IsAtRest() const;

  // These two are for a board at rest, and play frames until what is on its way has arrived. The first is false when
  // the board is not at rest, or something comes up meanwhile.
  bool CheckWhatIsShown();
  void CheckServer();

 private:
  // What the player has built, equipped and upgraded, which only grows.
  int Grades() const;
  // Empty when nothing is.
  std::string WhatIsShownWrongly() const;
  void NoteWhatIsTold();

  BotMind& _player;
  SteppedGame& _game;
  Framework::Subscription _frames;
  const void* _state = nullptr;
  int _grades = 0;
  double _lastRoll = 0, _lastProgress = 0, _lastButton = 0;
  std::vector<const Engine::Object*> _hud;
  int _secondsOfOddity = 0;
};

// Where the two would differ if both went on to the same time; empty when they agree.
std::string DifferenceOfStates(const Shared::IUser& client, const Shared::IUser& server);

}  // namespace Zendrik::Game
