/*
 * Makes a requirement depend on a schedule, which it finds by its id in the metadata. Check
 * calculates the state afresh for the present time. CollectInfluences and Observe instead use the
 * player's shared ScheduleStateData, which GetOrCreate makes on first use, so they are told when a
 * range ends.
 */
#include "Orvane.Local.Shared/Schedules/ScheduleRequirement.h"

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Schedules/ScheduleData.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

ScheduleStateData& ScheduleRequirement::StateOf(IUser& user) const {
  return user.Time().Schedule().GetOrCreate(user.Metadata().Schedules.Get(Schedule));
}

RequirementResult ScheduleRequirement::Check(IUser& user) const {
  const ScheduleDescription& schedule = user.Metadata().Schedules.Get(Schedule);
  const ScheduleState now = schedule.Calculate(user, user.Time().Now());
  // An empty result means that the requirement is met. A gap fails it, just as the time before the
  // start or after the end does.
  if (now.RangeState.Type == ScheduleRangeType::Active) return {};
  return std::make_unique<CheckLeft>(schedule);
}

void ScheduleRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&StateOf(user));
}

std::unique_ptr<StateObserver> ScheduleRequirement::Observe(IUser& user) const {
  ScheduleStateData& state = StateOf(user);
  // The lambda keeps a reference to the state, so the observer mustn't be evaluated after the
  // player's state is gone.
  auto observer =
      std::make_unique<StateObserver>([&state] { return state.Value().RangeState.Type == ScheduleRangeType::Active; });
  observer->AddDependedData(state);
  return observer;
}

void ScheduleRequirement::DeclareFields(Fields<ScheduleRequirement> fields) {
  fields("schedule", &ScheduleRequirement::Schedule);
}

}  // namespace Zendrik::Shared
