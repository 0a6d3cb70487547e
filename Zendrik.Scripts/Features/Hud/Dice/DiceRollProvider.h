#pragma once

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Prices/Price.h"

namespace Zendrik::Game {

// The roll of the dice, as the panels and other features see it. A service of the board's scope.
class IDiceRollProvider {
 public:
  virtual ~IDiceRollProvider() = default;

  // Once for each roll, with the check of the next one's price: when all its steps have played, when the board is left,
  // or at once when it can't be paid.
  Framework::Event<const Shared::PriceResult&> RollEnded;
  Framework::Event<> AutoDisabled;
  // Right after RollEnded, when the next roll can't be paid.
  Framework::Event<> OnOutOfEnergyRoll;

  // Whoever shows something over the board holds the dice with this.
  bool CanExecute = true;

  // A roll, or the walk or the card that an earlier run has left. Until it is over, nothing may offer the next one.
  virtual bool IsExecuting() const = 0;
  // Whether a roll can be paid.
  virtual bool IsCanMakeRoll() const = 0;
  // No event tells of a roll that is refused for anything but its price: IsExecuting is false afterwards.
  virtual void Roll() = 0;
  virtual void DisableAuto() = 0;
  virtual void EnableAuto() = 0;
  // Skips what is left of the roll.
  virtual void SpeedUp() = 0;
};

}  // namespace Zendrik::Game
