/*
 * Takes a price from a counter in two steps. Check returns an empty result if the counter holds
 * enough, and otherwise the counter's description with the price. Pay works out the amount again
 * and subtracts it without comparing, so Check has to come first.
 */
#include "Orvane.Local.Shared/Counters/CounterPrice.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

void CounterPrice::Result::DeclareFields(Fields<Result> fields) {
  fields("counter", &Result::Counter);
  fields("amount", &Result::Amount, 0);
}

ICounterData& CounterPrice::FindCounter(IUser& user) const {
  return user.GetCounter(Counter);
}

PriceResult CounterPrice::Check(IUser& user) const {
  ICounterData& counter = FindCounter(user);
  const std::int64_t required = Amount->GetLong(user);
  if (counter.Amount() >= required) return {};
  return std::make_unique<CheckLeft>(counter.Description, required);
}

// Check has made sure that there is enough.
PayResult CounterPrice::Pay(IUser& user) const {
  auto paid = std::make_unique<Result>();
  // Worked out before the counter changes, because the amount may depend on this same counter.
  paid->Amount = Amount->GetLong(user);
  ICounterData& counter = FindCounter(user);
  // The id comes from the counter that was found, as an override of FindCounter may not use the
  // key in Counter.
  paid->Counter = counter.Description.Id();
  counter.Add(-paid->Amount);
  return paid;
}

void CounterPrice::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&FindCounter(user));
  Amount->CollectInfluences(user, influences);
}

void CounterPrice::DeclareFields(Fields<CounterPrice> fields) {
  fields("counter", &CounterPrice::Counter);
  fields("amount", &CounterPrice::Amount);
}

}  // namespace Zendrik::Shared
