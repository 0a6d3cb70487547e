#pragma once

#include <cstdint>
#include <deque>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

// An action changes the player's counters at once, while its reward is still on its way over the screen. The HUD reads
// them through these, so that it does not run ahead.
namespace Zendrik::Game {

// Follows an amount, except while its flag is up: the values that the amount takes are then kept, and come out one at
// each ShowIntermediateValue. When the flag falls it jumps to the real one.
class BlockedCounterModel : Bindings {
 public:
  BlockedCounterModel(Shared::IUser& user, Shared::AmountPointer amount);

  Shared::OrFlag Flag{false};
  Tools::Trigger ShowIntermediateValue;

  const Tools::Property<std::int64_t>& Value() const { return _value; }
  // Shows the real value, whatever the flag.
  void Clear();

 private:
  void OnChanged();
  void OnShowIntermediateValue();

  Shared::IUser& _user;
  Shared::AmountPointer _amount;
  Tools::Property<std::int64_t> _value;
  std::deque<std::int64_t> _intermediateValues;
  Shared::SharedDataObserver _amountObserver;
};

// All four are held by the GlobalCurrencyFlag, and so are the badges.
class CountersFeedbackContext : Bindings {
 public:
  CountersFeedbackContext(Shared::IUser& user, IUIFeedbackContext& feedback);

  BlockedCounterModel Supply, Energy, Mine, MineMax;

  void Clear();
};

}  // namespace Zendrik::Game
