#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"

#include <fmt/format.h>

#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Time/TimeData.h"

namespace Zendrik::Shared {

std::string ScheduleRangeState::ToString() const {
  return fmt::format("(Index: {0}, NextTs: {1}, TotalTime: {2}, Type: {3})", Index, NextTs, TotalTime,
                     Framework::EnumName(Type));
}

std::string ScheduleState::ToString() const {
  return fmt::format("(Cycle: {0}, RangeState: {1})", Cycle, RangeState.ToString());
}

void ScheduleRange::DeclareFields(Fields<ScheduleRange> fields) {
  fields("value", &ScheduleRange::Value, 0);
}

void ScheduleRange::DeclareVariants(Variants<std::shared_ptr<const ScheduleRange>> variants) {
  variants.Add<ScheduleDuration>("schedule_duration");
  variants.Add<ScheduleGap>("schedule_gap");
}

std::int64_t ScheduleDescription::GetTotalDuration() const {
  std::int64_t total = 0;
  for (const auto& range : Ranges) total += range->Value;
  return total;
}

// Returns in which range the schedule is at the time `ts`.
ScheduleState ScheduleDescription::Calculate(IUser& user, std::int64_t ts) const {
  const Nesting nesting(*this);  // throws an error if the starts of schedules depend on each other in a circle
  const std::int64_t start = StartTs->GetLong(user);
  if (ts < start) {
    // The time before the start counts as a range that begins at 0.
    return {.Cycle = -1,
            .RangeState = {.Index = -1, .NextTs = start, .TotalTime = start, .Type = ScheduleRangeType::NotStarted}};
  }

  const std::int64_t cycleLength = GetTotalDuration();
  const bool isOver = !Repeatable && ts >= start + cycleLength;
  if (isOver) {
    return {.Cycle = 1,
            .RangeState = {.Index = -1,
                           .NextTs = NeverTs,
                           .TotalTime = NeverTs - (start + cycleLength),
                           .Type = ScheduleRangeType::Completed}};
  }

  if (cycleLength > 0) {
    const std::int64_t cycle = (ts - start) / cycleLength;
    std::int64_t begin = start + cycle * cycleLength;
    for (int index = 0; const auto& range : Ranges) {
      const std::int64_t end = begin + range->Value;
      if (begin <= ts && ts < end) {
        return {.Cycle = cycle,
                .RangeState = {.Index = index, .NextTs = end, .TotalTime = range->Value, .Type = range->Type()}};
      }
      begin = end;
      ++index;
    }
  }

  // The ranges have no length. If one were returned, whoever follows the schedule would ask for the next for ever.
  throw Framework::InvalidOperationError(fmt::format("The schedule '{}' has no range at {}", Id(), ts));
}

void ScheduleDescription::DeclareFields(Fields<ScheduleDescription> fields) {
  fields("start_ts", &ScheduleDescription::StartTs);
  fields("repeatable", &ScheduleDescription::Repeatable, false);
  fields("ranges", &ScheduleDescription::Ranges);
}

}  // namespace Zendrik::Shared
