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

// If the predicate accepts several schedules, the one whose range ends first counts. If it accepts none, this is 0.
struct FirstScheduleNextTsAmount final : WholeAmount {
  SchedulePredicatePointer Predicate;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<FirstScheduleNextTsAmount> fields);
};

}  // namespace Zendrik::Shared
