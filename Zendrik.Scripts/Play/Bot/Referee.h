#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Play/Bot/Experience.h"

namespace Zendrik::Game {

class PathSceneRoot;
class SteppedGame;

// Watches somebody play: counts what really happens to them, and throws for what must not. It changes nothing.
class Referee {
 public:
  // The game runs.
  Referee(SteppedGame& game, Experience& met);

  // Between frames, and often. Throws when the board has not got on for minutes.
  void Watch();
  // Closes and opens the game: no roll may be lost, and an open card must be open again.
  void Restart(std::chrono::milliseconds away);

  bool IsInFight() const;
  bool IsWalking() const;
  // Nothing is playing and nothing is open.
  bool IsAtRest() const;

  // These two are for a board at rest, and play frames until what is on its way has arrived.
  void CheckWhatIsShown();
  void CheckServer();

 private:
  void Attach();
  void OnAction(const Shared::ActionDescription& action, Shared::IUser& user);
  void OnCardAction(const Shared::ActionDescription& action, Shared::IUser& user);
  void OnRevived() { _met.Add(Happening::LostFight); }
  // Empty when nothing is.
  std::string WhatIsShownWrongly() const;

  SteppedGame& _game;
  Experience& _met;
  std::vector<Framework::Subscription> _actions;
  Engine::Ref<PathSceneRoot> _board;
  Framework::Subscription _revivals;
  double _lastRollTime = 0;
  bool _wasInFight = false;
  int _unpaidCards = 0;
  Happening _endOfCard = Happening::AutomaticCard;  // if it were paid now
};

}  // namespace Zendrik::Game
