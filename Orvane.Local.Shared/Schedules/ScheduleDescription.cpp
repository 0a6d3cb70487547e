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

ScheduleState ScheduleDescription::Calculate(IUser& user, std::int64_t ts) const {
  const Nesting nesting(*this);
  const std::int64_t start = StartTs->GetLong(user);
  if (ts < start) return {-1, {-1, start, start, ScheduleRangeType::NotStarted}};
  const std::int64_t total = GetTotalDuration();
  if (!Repeatable && ts >= start + total)
    return {1, {-1, NeverTs, NeverTs - (start + total), ScheduleRangeType::Completed}};

  if (total > 0) {
    const std::int64_t cycle = (ts - start) / total;
    std::int64_t begin = start + cycle * total;
    for (int index = 0; const auto& range : Ranges) {
      const std::int64_t end = begin + range->Value;
      if (begin <= ts && ts < end) return {cycle, {index, end, range->Value, range->Type()}};
      begin = end;
      ++index;
    }
  }
  // A state that doesn't end in the future would be worked out again and again.
  throw Framework::InvalidOperationError(fmt::format("The schedule '{}' has no range at {}", Id(), ts));
}

void ScheduleDescription::DeclareFields(Fields<ScheduleDescription> fields) {
  fields("start_ts", &ScheduleDescription::StartTs);
  fields("repeatable", &ScheduleDescription::Repeatable, false);
  fields("ranges", &ScheduleDescription::Ranges);
}

}  // namespace Zendrik::Shared
