#include "Zendrik.Scripts/Features/Hud/CountersFeedbackContext.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {
namespace {

const Services<CountersFeedbackContext> services;

}  // namespace

// The number that the screen shows, for example for the energy. While a reward is being shown, Flag is true, and the
// number stays as it was until the reward's screen calls ShowIntermediateValue. If the energy has changed from 10 to 9
// and then to 12, the first call shows 9, and the second shows 12.
BlockedCounterModel::BlockedCounterModel(Shared::IUser& user, Shared::AmountPointer amount)
    : _user(user),
      _amount(std::move(amount)),
      _value(_amount->GetLong(user)),
      _amountObserver(*_amount, user, [this] { OnChanged(); }) {
  Keep(Flag.ValueChanged.Listen(On<&BlockedCounterModel::OnChanged>(this)));
  Listen(ShowIntermediateValue, [this] { OnShowIntermediateValue(); });
}

// Called when the player's real amount, for example of energy, has changed, and when Flag has changed. While a reward
// is being shown, the new amount waits in _intermediateValues until ShowIntermediateValue is called.
void BlockedCounterModel::OnChanged() {
  const bool isRewardShown = Flag.Value();
  if (!isRewardShown) {
    Clear();  // shows the real amount
    return;
  }

  // This function may be called more than once for the same change.
  const std::int64_t current = _amount->GetLong(_user);
  const bool isAlreadyWaiting = !_intermediateValues.empty() && _intermediateValues.back() == current;
  if (current != _value.Value() && !isAlreadyWaiting) _intermediateValues.push_back(current);
}

// _intermediateValues has the amounts that haven't been shown yet, the oldest first.
void BlockedCounterModel::OnShowIntermediateValue() {
  if (_intermediateValues.empty()) return;
  const std::int64_t next = _intermediateValues.front();
  _intermediateValues.pop_front();
  _value.SetValue(next);
}

void BlockedCounterModel::Clear() {
  _intermediateValues.clear();
  _value.SetValue(_amount->GetLong(_user));
}

// These are the amounts that the screen shows. A mine is a trap against raiders, and MineMax is how many of them the
// player can have.
CountersFeedbackContext::CountersFeedbackContext(Shared::IUser& user, IUIFeedbackContext& feedback)
    : Supply(user, "supply"),
      Energy(user, "energy"),
      Mine(user, "mine"),
      MineMax(user, user.GetCounter("mine").Description.MaxValue) {
  for (BlockedCounterModel* counter : {&Supply, &Energy, &Mine, &MineMax}) {
    // GlobalCurrencyFlag is true while a reward is being shown. The counter then keeps its old value.
    counter->Flag.AddFlag(feedback.GlobalCurrencyFlag);
    // The reward's screen can let the counter show its changes one by one.
    Listen(feedback.ShowIntermediateValue, [counter] { counter->ShowIntermediateValue.Call(); });
  }
  // The badges on the buttons aren't updated meanwhile either.
  feedback.GlobalNotificationsFlag.AddUniqueFlag(feedback.GlobalCurrencyFlag);
}

void CountersFeedbackContext::Clear() {
  for (BlockedCounterModel* counter : {&Supply, &Energy, &Mine, &MineMax}) counter->Clear();
}

}  // namespace Zendrik::Game
