#pragma once

#include <cstdint>
#include <deque>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

// An action changes the player's counters at once. But its reward is then shown for some seconds, for example as coins
// that fly over the screen. In this time, the HUD has to show the old amounts. So the HUD reads them from a
// CountersFeedbackContext instead of from the counters.
namespace Zendrik::Game {

// The value of an amount, such as the player's energy, as the screen shows it. While Flag is true, the screen keeps the
// old value. For example, if the energy changes from 10 to 9 and then to 12, the screen still shows 10. The first call
// of ShowIntermediateValue shows 9, and the second shows 12.
class BlockedCounterModel : Bindings {
 public:
  BlockedCounterModel(Shared::IUser& user, Shared::AmountPointer amount);

  Shared::OrFlag Flag{false};
  Tools::Trigger ShowIntermediateValue;

  const Tools::Property<std::int64_t>& Value() const { return _value; }
  // Sets Value to the real amount, even while Flag is true.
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

class CountersFeedbackContext : Bindings {
 public:
  CountersFeedbackContext(Shared::IUser& user, IUIFeedbackContext& feedback);

  BlockedCounterModel Supply, Energy, Mine, MineMax;

  void Clear();
};

}  // namespace Zendrik::Game
