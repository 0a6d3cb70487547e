#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

// Amounts of the player's time. Days are UTC days, counted from 1970.
namespace Zendrik::Shared {

struct TimeAmount : WholeAmount {
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

struct NowAmount final : Singleton<NowAmount, TimeAmount> {
  std::int64_t GetLong(IUser& user) const override;
};

struct MidnightTodayAmount final : Singleton<MidnightTodayAmount, TimeAmount> {
  std::int64_t GetLong(IUser& user) const override;
};

struct CurrentDayAmount final : Singleton<CurrentDayAmount, TimeAmount> {
  std::int64_t GetLong(IUser& user) const override;
};

// The day on which the free skips of offline mining were last renewed.
struct LastDayResetSkipAmount final : Singleton<LastDayResetSkipAmount, TimeAmount> {
  std::int64_t GetLong(IUser& user) const override;
};

}  // namespace Zendrik::Shared
