/*
 * Evaluates the schedule for this user at the present moment, and measures the time left from that
 * same moment, so that both steps agree.
 */
#include "Zendrik.Scripts/Features/LiveEvents/Models/RemainingTimeWrapper.h"

#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {

std::chrono::milliseconds ScheduleTimeWrapper::GetRemainingTime() const {
  const std::int64_t now = _user.Time().Now();
  return std::chrono::milliseconds(_schedule.Calculate(_user, now).RangeState.GetRemainingTime(now));
}

}  // namespace Zendrik::Game
