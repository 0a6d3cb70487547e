/*
 * Offers the ends of schedule ranges as amounts. One amount names its schedule and calculates the
 * state for the present time; the other goes through the stored states in order and stops at the
 * first that its predicate accepts. Both list stored states as influences, so that observers can
 * follow them.
 */
#include "Orvane.Local.Shared/Schedules/ScheduleAmounts.h"

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Schedules/ScheduleData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

std::int64_t ScheduleNextTsAmount::GetLong(IUser& user) const {
  const ScheduleDescription& schedule = user.Metadata().Schedules.Get(Schedule);
  const ScheduleState now = schedule.Calculate(user, user.Time().Now());
  return now.RangeState.NextTs;
}

void ScheduleNextTsAmount::CollectInfluences(IUser& user, Influences& influences) const {
  // GetOrCreate ensures that there is a state to watch, even if none was stored yet.
  influences.push_back(&user.Time().Schedule().GetOrCreate(user.Metadata().Schedules.Get(Schedule)));
}

void ScheduleNextTsAmount::DeclareFields(Fields<ScheduleNextTsAmount> fields) {
  fields("schedule", &ScheduleNextTsAmount::Schedule);
}

// Returns the time at which the current range of a schedule ends.
std::int64_t FirstScheduleNextTsAmount::GetLong(IUser& user) const {
  for (const ScheduleStateData* state : user.Time().Schedule().Ordered()) {  // the earliest first
    if (Predicate->Suite(user, *state)) return state->Value().RangeState.NextTs;
  }
  return 0;
}

void FirstScheduleNextTsAmount::CollectInfluences(IUser& user, Influences& influences) const {
  for (ScheduleStateData* state : user.Time().Schedule().Ordered()) {
    // A state that GetLong rejects now may be accepted later and change the result, so it is
    // watched as well.
    const bool maySuiteLater = Predicate->ProbabilitySuite(user, *state);
    if (maySuiteLater) influences.push_back(state);
  }
}

void FirstScheduleNextTsAmount::DeclareFields(Fields<FirstScheduleNextTsAmount> fields) {
  fields("predicate", &FirstScheduleNextTsAmount::Predicate);
}

}  // namespace Zendrik::Shared
