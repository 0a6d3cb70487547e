#include "Orvane.Local.Shared/Time/TimeData.h"

#include "Orvane.Local.Shared/Schedules/ScheduleData.h"

namespace Zendrik::Shared {

TimeData::TimeData(IUser& user) : _schedule(std::make_unique<ScheduleData>(user)) {
  CurrentTime.Changed.Subscribe(Framework::On<&TimeData::OnTimeChanged>(this));
}

TimeData::~TimeData() = default;

void TimeData::OnTimeChanged() {
  _clock.Set(Now());
  _timers.Update();
}

std::int64_t TimeData::StartStoredTimer(std::string_view id, std::int64_t duration) {
  // Somebody who observes the timers may remove the new one at once. This keeps it in memory until the end.
  KeepRemoved keep;
  LongData& timer = TimersData.Add(id);
  // The limits keep the sum within what can be stored, however long the timer is to run.
  const std::int64_t due = Now() + std::clamp(duration, -Now(), MaxLong - Now());
  timer.SetValue(due);
  return due;
}

bool TimeData::IsStoredTimerCompleted(std::string_view id) const {
  const LongData* due = TimersData.TryGetValue(id);
  return due && Now() >= due->Value();
}

}  // namespace Zendrik::Shared
