#pragma once

#include "Orvane.Local.Shared/Schedules/SchedulePredicates.h"

namespace Zendrik::Shared {

// When a schedule changes next.
struct ScheduleNextTsAmount final : WholeAmount {
  std::string Schedule;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<ScheduleNextTsAmount> fields);
};

// The earliest change among the schedules in use that suit the predicate; 0 when none does.
struct FirstScheduleNextTsAmount final : WholeAmount {
  SchedulePredicatePointer Predicate;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<FirstScheduleNextTsAmount> fields);
};

}  // namespace Zendrik::Shared
