/*
 * Amounts that read a counter of the player: its value, the start of its current period, or the
 * time at which it will be full. They store only the counter's key and look the counter up on each
 * call. GetLong works out the result, while CollectInfluences lists the data that observers have
 * to watch for it.
 */
#include "Orvane.Local.Shared/Counters/CounterAmounts.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Arithmetic.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// The other methods that read the counter come through here, so an override changes the value, its
// kind and the influences together.
ICounterData& CounterAmount::FindCounter(IUser& user) const {
  return user.GetCounter(Counter);
}

bool CounterAmount::IsDouble(IUser& user) const {
  return FindCounter(user).IsDouble();
}

// A counter with a fraction gives only its whole part here, such as 1 for 1.25.
std::int64_t CounterAmount::GetLong(IUser& user) const {
  return FindCounter(user).Amount();
}

double CounterAmount::GetDouble(IUser& user) const {
  return FindCounter(user).DoubleAmount();
}

void CounterAmount::CollectInfluences(IUser& user, Influences& influences) const {
  ICounterData& counter = FindCounter(user);
  influences.push_back(&counter);
  const bool growsWithTime = typeid(counter) == typeid(RecoveryCounterData);
  if (growsWithTime) influences.push_back(&user.Time());
}

void CounterAmount::DeclareFields(Fields<CounterAmount> fields) {
  fields("counter", &CounterAmount::Counter);
}

std::int64_t RecoveryCounterTsAmount::GetLong(IUser& user) const {
  return user.GetCounter<RecoveryCounterData>(Counter).Ts().Value();
}

void RecoveryCounterTsAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCounter<RecoveryCounterData>(Counter).Ts());
}

void RecoveryCounterTsAmount::DeclareFields(Fields<RecoveryCounterTsAmount> fields) {
  fields("counter", &RecoveryCounterTsAmount::Counter);
}

std::int64_t RecoveryEndTimeAmount::GetLong(IUser& user) const {
  auto& counter = user.GetCounter<RecoveryCounterData>(Counter);
  // This has to come before Ts is read: Amount adds the gains of passed periods and moves Ts on to
  // match.
  const std::int64_t amount = counter.Amount();
  const std::int64_t ceiling = counter.MaxRecoveryAmount();
  if (amount >= ceiling) return 0;  // the counter is full

  const std::int64_t period = counter.RecoveryMs();
  const std::int64_t gainPerPeriod = counter.RecoveryAmount();
  const std::int64_t startOfPeriod = counter.Ts().Value();
  // At 40 of 100, with a gain of 5 every 120000 ms, 12 periods are missing: 120000 * 60 / 5 =
  // 1440000 ms after the start.
  return startOfPeriod + Divide(period * (ceiling - amount), gainPerPeriod);
}

// Observers work out the amount again whenever one of these influences changes.
void RecoveryEndTimeAmount::CollectInfluences(IUser& user, Influences& influences) const {
  auto& counter = user.GetCounter<RecoveryCounterData>(Counter);
  const Nesting nesting(counter.Description);  // throws an error if the counter's own amounts refer to it in a circle
  // The time isn't listed: a passed period moves Ts on but also lowers what is missing, so the end
  // stays the same while the counter fills.
  influences.push_back(&counter);
  counter.Description.MaxRecoveryAmount->CollectInfluences(user, influences);
  counter.Description.RecoveryMs->CollectInfluences(user, influences);
  counter.Description.RecoveryAmount->CollectInfluences(user, influences);
}

void RecoveryEndTimeAmount::DeclareFields(Fields<RecoveryEndTimeAmount> fields) {
  fields("counter", &RecoveryEndTimeAmount::Counter);
}

}  // namespace Zendrik::Shared
