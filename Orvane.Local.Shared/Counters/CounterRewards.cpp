/*
 * Carries out rewards that change a counter and reports what they did. Each Award notes the old
 * value, makes the change and returns both the old and the new value. Counters with a fraction
 * take a separate path in CounterReward and CounterSetReward, so that the fraction is kept.
 */
#include "Orvane.Local.Shared/Counters/CounterRewards.h"

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

std::int64_t ICounterAwardResult::IDouble::WholeNew() const {
  return Framework::ToInteger(ValueNew);
}

// Subtracts first and cuts off the fraction afterwards: from 1.5 to 2.4 the result is 0, although
// the whole parts are 1 and 2.
std::int64_t ICounterAwardResult::IDouble::WholeDiff() const {
  return Framework::ToInteger(ValueNew - ValueWas);
}

ICounterData& CounterChangeReward::FindCounter(IUser& user) const {
  return user.GetCounter(Counter);
}

void CounterChangeReward::DeclareFields(Fields<CounterChangeReward> fields) {
  fields("counter", &CounterChangeReward::Counter);
  fields("amount", &CounterChangeReward::Amount);
}

// Counters that can't have a fraction get only the whole part of the amount.
AwardResult CounterReward::Award(IUser& user) const {
  ICounterData& counter = FindCounter(user);
  if (counter.IsDouble()) {
    const double amount = Amount->GetDouble(user);
    const double was = counter.DoubleAmount();
    // IsDouble makes this cast valid. SetAmount wouldn't do here, as it takes a whole number and
    // doesn't keep to the limits.
    static_cast<DoubleCounterData&>(counter).SetDoubleAmount(amount + was);
    return std::make_unique<Result::Double>(counter.Description, was, counter.DoubleAmount());
  }

  const std::int64_t amount = Amount->GetLong(user);
  // Reading the counter first also stores what it has gained or lost with time, so that this
  // doesn't count as part of the reward.
  const std::int64_t was = counter.Amount();
  counter.Add(amount);
  // Amount is read again because the limits may have cut the sum: 8 plus 5 with a limit of 10
  // gives 8 and 10, a difference of 2.
  return std::make_unique<Result::Long>(counter.Description, was, counter.Amount());
}

// Counters that can't have a fraction get only the whole part of the amount.
AwardResult CounterSetReward::Award(IUser& user) const {
  ICounterData& counter = FindCounter(user);
  if (counter.IsDouble()) {
    const double value = Amount->GetDouble(user);
    const double was = counter.DoubleAmount();
    static_cast<DoubleCounterData&>(counter).SetDoubleAmount(value);
    return std::make_unique<Result::Double>(counter.Description, was, value);
  }

  const std::int64_t value = Amount->GetLong(user);
  const std::int64_t was = counter.Amount();
  counter.SetAmount(value);
  return std::make_unique<Result::Long>(counter.Description, was, value);
}

AwardResult BitCounterReward::Award(IUser& user) const {
  ICounterData& counter = user.GetCounter(Counter);
  const std::int64_t index = Index->GetLong(user) & 63;  // index 64 is the same bit as 0
  // The 1 has to be 64 bits wide, since a plain int is too narrow for the higher indexes. Index 3
  // gives 8: setting it turns 5 into 13, and clearing it turns 13 back into 5.
  const std::int64_t bit = std::int64_t{1} << index;
  const std::int64_t was = counter.Amount();
  if (Value) {
    counter.SetAmount(counter.Amount() | bit);
  } else {
    counter.SetAmount(counter.Amount() & ~bit);
  }
  return std::make_unique<Result::Long>(counter.Description, was, counter.Amount());
}

void BitCounterReward::DeclareFields(Fields<BitCounterReward> fields) {
  fields("counter", &BitCounterReward::Counter);
  fields("value", &BitCounterReward::Value, false);
  fields("index", &BitCounterReward::Index);
}

AwardResult ResetRecoveryCounterTsReward::Award(IUser& user) const {
  auto& counter = user.GetCounter<RecoveryCounterData>(Counter);
  const std::int64_t was = counter.Ts().Value();
  // Only the start of the period changes, not the stored amount. The next gain is due a full
  // RecoveryMs from now.
  counter.Ts().SetValue(user.Time().Now());
  return std::make_unique<Result::Long>(counter.Description, was, counter.Ts().Value());
}

void ResetRecoveryCounterTsReward::DeclareFields(Fields<ResetRecoveryCounterTsReward> fields) {
  fields("counter", &ResetRecoveryCounterTsReward::Counter);
}

}  // namespace Zendrik::Shared
