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

// Called when the amount or the flag has changed. While the flag is true, the new amount isn't shown yet.
void BlockedCounterModel::OnChanged() {
  if (!Flag.Value()) {
    Clear();  // shows the real amount
    return;
  }

  // Keep the new amount until ShowIntermediateValue is called. An amount that depends on several counters may report
  // the same change more than once, but must be kept only once.
  const std::int64_t current = _amount->GetLong(_user);
  const bool isKept = !_intermediateValues.empty() && _intermediateValues.back() == current;
  if (current != _value.Value() && !isKept) _intermediateValues.push_back(current);
}

// Shows the next of the amounts that were kept while the flag was true.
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
    // Whoever shows the reward says when the counters change to their next value.
    Listen(feedback.ShowIntermediateValue, [counter] { counter->ShowIntermediateValue.Call(); });
  }
  // Notifications wait during a reward, too: GlobalNotificationsFlag holds them back, and is true whenever
  // GlobalCurrencyFlag is.
  feedback.GlobalNotificationsFlag.AddUniqueFlag(feedback.GlobalCurrencyFlag);
}

void CountersFeedbackContext::Clear() {
  for (BlockedCounterModel* counter : {&Supply, &Energy, &Mine, &MineMax}) counter->Clear();
}

}  // namespace Zendrik::Game
