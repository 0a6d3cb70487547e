/*
 * Derives each amount from a time in milliseconds, either the player's clock or a counter, and
 * divides it to get day numbers.
 */
#include "Orvane.Local.Shared/Time/TimeAmounts.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

void TimeAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.Time());
}

std::int64_t NowAmount::GetLong(IUser& user) const {
  return user.Time().Now();
}

std::int64_t MidnightTodayAmount::GetLong(IUser& user) const {
  // Whole division drops the part of the day that has passed: at 200,000,000, today is 2 and
  // midnight is 172,800,000.
  const std::int64_t today = user.Time().Now() / DayMs;
  return today * DayMs;
}

std::int64_t CurrentDayAmount::GetLong(IUser& user) const {
  return user.Time().Now() / DayMs;
}

std::int64_t LastDayResetSkipAmount::GetLong(IUser& user) const {
  return user.GetCounter("last_afk_reset_skip").Amount() / DayMs;
}

}  // namespace Zendrik::Shared
