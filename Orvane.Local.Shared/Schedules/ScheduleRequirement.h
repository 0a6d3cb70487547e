#pragma once

#include <memory>
#include <string>

#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Schedules/ScheduleData.h"

namespace Zendrik::Shared {

// Met while the schedule is in an active range: {"schedule": ["album_season"]} during each season of the albums.
struct ScheduleRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const Shared::ScheduleDescription& scheduleDescription)
        : ScheduleDescription(scheduleDescription) {}

    const Shared::ScheduleDescription& ScheduleDescription;
  };

  std::string Schedule;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  // The observer asks the ScheduleStateData. This is cheaper than Check, which works the range out each time.
  std::unique_ptr<StateObserver> Observe(IUser& user) const override;
  static void DeclareFields(Fields<ScheduleRequirement> fields);

 private:
  ScheduleStateData& StateOf(IUser& user) const;
};

}  // namespace Zendrik::Shared
