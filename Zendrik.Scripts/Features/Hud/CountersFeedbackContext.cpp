#include "Zendrik.Scripts/Features/Hud/CountersFeedbackContext.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {
namespace {

const Services<CountersFeedbackContext> services;

}  // namespace

BlockedCounterModel::BlockedCounterModel(Shared::IUser& user, Shared::AmountPointer amount)
    : _user(user),
      _amount(std::move(amount)),
      _value(_amount->GetLong(user)),
      _amountObserver(*_amount, user, [this] { OnChanged(); }) {
  Keep(Flag.ValueChanged.Listen(On<&BlockedCounterModel::OnChanged>(this)));
  Listen(ShowIntermediateValue, [this] { OnShowIntermediateValue(); });
}

void BlockedCounterModel::OnChanged() {
  if (!Flag.Value()) return Clear();
  const std::int64_t current = _amount->GetLong(_user);
  // A counter of several leaves reports one change more than once.
  const bool isKept = !_intermediateValues.empty() && _intermediateValues.back() == current;
  if (current != _value.Value() && !isKept) _intermediateValues.push_back(current);
}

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

CountersFeedbackContext::CountersFeedbackContext(Shared::IUser& user, IUIFeedbackContext& feedback)
    : Supply(user, "supply"),
      Energy(user, "energy"),
      Mine(user, "mine"),
      MineMax(user, user.GetCounter("mine").Description.MaxValue) {
  for (BlockedCounterModel* counter : {&Supply, &Energy, &Mine, &MineMax}) {
    counter->Flag.AddFlag(feedback.GlobalCurrencyFlag);
    Listen(feedback.ShowIntermediateValue, [counter] { counter->ShowIntermediateValue.Call(); });
  }
  feedback.GlobalNotificationsFlag.AddUniqueFlag(feedback.GlobalCurrencyFlag);
}

void CountersFeedbackContext::Clear() {
  for (BlockedCounterModel* counter : {&Supply, &Energy, &Mine, &MineMax}) counter->Clear();
}

}  // namespace Zendrik::Game
