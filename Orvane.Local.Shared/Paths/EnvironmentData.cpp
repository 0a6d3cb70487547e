/*
 * Turns a request for the following time of day into a definite one before storing it as a number.
 */
#include "Orvane.Local.Shared/Paths/EnvironmentData.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Shared {

TimeOfDay GetNext(TimeOfDay timeOfDay) {
  const int value = static_cast<int>(timeOfDay);
  const bool isTimeOfDay = timeOfDay >= TimeOfDay::Morning && timeOfDay <= TimeOfDay::Night;
  if (!isTimeOfDay) throw Framework::ArgumentRangeError(fmt::format("timeOfDay: {}", value));
  return timeOfDay == TimeOfDay::Night ? TimeOfDay::Morning : TimeOfDay(value + 1);
}

void EnvironmentData::SetTimeOfDay(TimeOfDay timeOfDay) {
  // If the stored value is still -1, which is Next, GetNext throws here and nothing is written.
  if (timeOfDay == TimeOfDay::Next) timeOfDay = GetNext(CurrentTimeOfDay());
  TimeOfDayData.SetValue(static_cast<int>(timeOfDay));
}

}  // namespace Zendrik::Shared
