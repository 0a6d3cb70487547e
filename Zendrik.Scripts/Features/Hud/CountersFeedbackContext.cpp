#include "Zendrik.Scripts/Features/Hud/CountersFeedbackContext.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {
namespace {

const Services<CountersFeedbackContext> services;

}  // namespace

// Keeps the value of an amount, such as the player's energy, for the screen. While Flag is true, the screen keeps the
// old value. For example, if the energy changes from 10 to 9 and then to 12, the screen shows 10. The first call of
// ShowIntermediateValue shows 9, and the second shows 12.
BlockedCounterModel::BlockedCounterModel(Shared::IUser& user, Shared::AmountPointer amount)
    : _user(user),
      _amount(std::move(amount)),
      _value(_amount->GetLong(user)),
      _amountObserver(*_amount, user, [this] { OnChanged(); }) {
  Keep(Flag.ValueChanged.Listen(On<&BlockedCounterModel::OnChanged>(this)));
  Listen(ShowIntermediateValue, [this] { OnShowIntermediateValue(); });
}

// Called when the player's real amount, for example of energy, has changed, and when Flag has changed. Flag is true
// while a reward is being shown. The screen then keeps the old amount, and the new one waits in _intermediateValues
// until ShowIntermediateValue is called.
void BlockedCounterModel::OnChanged() {
  const bool isRewardShown = Flag.Value();
  if (!isRewardShown) {
    Clear();  // shows the real amount
    return;
  }

  // This function may be called more than once for the same change. So add the amount only if it is a new one.
  const std::int64_t current = _amount->GetLong(_user);
  const bool isAlreadyWaiting = !_intermediateValues.empty() && _intermediateValues.back() == current;
  if (current != _value.Value() && !isAlreadyWaiting) _intermediateValues.push_back(current);
}

// Called while a reward is being shown. Shows the next amount. _intermediateValues has the amounts that haven't been
// shown yet, the oldest first.
void BlockedCounterModel::OnShowIntermediateValue() {
  if (_intermediateValues.empty()) return;
  const std::int64_t next = _intermediateValues.front();
  _intermediateValues.pop_front();
  _value.SetValue(next);
}

// Shows the real amount, and forgets the amounts that were still to be shown before it.
void BlockedCounterModel::Clear() {
  _intermediateValues.clear();
  _value.SetValue(_amount->GetLong(_user));
}

// While a reward is being shown (GlobalCurrencyFlag is true then), the screen keeps the old values of these four
// counters.
CountersFeedbackContext::CountersFeedbackContext(Shared::IUser& user, IUIFeedbackContext& feedback)
    : Supply(user, "supply"),
      Energy(user, "energy"),
      Mine(user, "mine"),
      MineMax(user, user.GetCounter("mine").Description.MaxValue) {
  for (BlockedCounterModel* counter : {&Supply, &Energy, &Mine, &MineMax}) {
    counter->Flag.AddFlag(feedback.GlobalCurrencyFlag);
    // While a reward is being shown, the reward's screen calls feedback.ShowIntermediateValue. Each counter then shows
    // the next amount that it has kept back.
    Listen(feedback.ShowIntermediateValue, [counter] { counter->ShowIntermediateValue.Call(); });
  }
  // While a reward is being shown, the badges on the buttons aren't updated either.
  feedback.GlobalNotificationsFlag.AddUniqueFlag(feedback.GlobalCurrencyFlag);
}

void CountersFeedbackContext::Clear() {
  for (BlockedCounterModel* counter : {&Supply, &Energy, &Mine, &MineMax}) counter->Clear();
}

}  // namespace Zendrik::Game
