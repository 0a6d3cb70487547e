#pragma once

#include "Orvane.Local.Shared/Schedules/SchedulePredicates.h"

namespace Zendrik::Shared {

// When the current range of a schedule ends: {"schedule_next_ts": ["tournament_event_0"]} is the end of the tournament,
// or of the break after it.
struct ScheduleNextTsAmount final : WholeAmount {
  std::string Schedule;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<ScheduleNextTsAmount> fields);
};

// Each schedule is in a range that ends at some time. This is the earliest of these times, for all schedules that the
// predicate accepts. It is 0 if the predicate accepts none.
struct FirstScheduleNextTsAmount final : WholeAmount {
  SchedulePredicatePointer Predicate;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<FirstScheduleNextTsAmount> fields);
};

}  // namespace Zendrik::Shared
