#pragma once

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Prices/Price.h"

namespace Zendrik::Game {

// Lets the HUD and other features roll the dice. It is a service of the board.
class IDiceRollProvider {
 public:
  virtual ~IDiceRollProvider() = default;

  // Raised once for each roll, when all of its steps have been shown, or when the player leaves the board. It is also
  // raised if the player doesn't have enough energy to roll. The value says whether the next roll can be paid.
  Framework::Event<const Shared::PriceResult&> RollEnded;
  Framework::Event<> AutoDisabled;
  // Raised right after RollEnded, if the next roll can't be paid.
  Framework::Event<> OnOutOfEnergyRoll;

  // Set this to false to forbid rolling, for example while something is shown over the board.
  bool CanExecute = true;

  // Returns true until everything that belongs to a roll has been shown. If the player closed the game in the middle of
  // a roll, its rest is shown after the next start, and counts too.
  virtual bool IsExecuting() const = 0;
  // Returns true if the player has enough energy for a roll.
  virtual bool IsCanMakeRoll() const = 0;
  // Rolls the dice, if this is allowed now. If the player has too little energy, RollEnded and OnOutOfEnergyRoll are
  // raised instead.
  virtual void Roll() = 0;
  virtual void DisableAuto() = 0;
  virtual void EnableAuto() = 0;
  virtual void SpeedUp() = 0;
};

}  // namespace Zendrik::Game
