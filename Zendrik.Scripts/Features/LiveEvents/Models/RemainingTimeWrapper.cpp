#include "Zendrik.Scripts/Features/LiveEvents/Models/RemainingTimeWrapper.h"

#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {

std::chrono::milliseconds ScheduleTimeWrapper::GetRemainingTime() const {
  const std::int64_t now = _user.Time().Now();
  return std::chrono::milliseconds(_schedule.Calculate(_user, now).RangeState.GetRemainingTime(now));
}

std::chrono::milliseconds RangeRequirementTimeWrapper::GetRemainingTime() const {
  const std::int64_t end = _timeRequirement.Max->GetLong(_user);
  return std::chrono::milliseconds(end - _timeRequirement.Value->GetLong(_user));
}

}  // namespace Zendrik::Game
