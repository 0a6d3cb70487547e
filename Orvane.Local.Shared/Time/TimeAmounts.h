#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

// Amounts that depend on the time in the player's state. Times are in milliseconds since 1970. Days begin at midnight
// UTC, and day 0 is the first one of 1970.
namespace Zendrik::Shared {

struct TimeAmount : WholeAmount {
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// The current time.
struct NowAmount final : Singleton<NowAmount, TimeAmount> {
  std::int64_t GetLong(IUser& user) const override;
};

struct MidnightTodayAmount final : Singleton<MidnightTodayAmount, TimeAmount> {
  std::int64_t GetLong(IUser& user) const override;
};

// The number of the current day.
struct CurrentDayAmount final : Singleton<CurrentDayAmount, TimeAmount> {
  std::int64_t GetLong(IUser& user) const override;
};

// The number of the day on which the player last got new skips for the mine.
struct LastDayResetSkipAmount final : Singleton<LastDayResetSkipAmount, TimeAmount> {
  std::int64_t GetLong(IUser& user) const override;
};

}  // namespace Zendrik::Shared
