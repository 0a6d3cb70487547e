#pragma once

#include <compare>

#include "Orvane.Local.Shared/Amounts/Amount.h"

// A schedule says when something in the game is active, such as an event. It has a start, and then ranges of time that
// follow each other, once or for ever. Here, two hours of the event and five hours without it alternate. All times are
// in milliseconds:
//
//   {"start_ts": 0, "repeatable": true, "ranges": [{"schedule_duration": [7200000]}, {"schedule_gap": [18000000]}]}
//
// A range includes the millisecond at which it begins, but not the one at which it ends. The next range begins there.
namespace Zendrik::Shared {

// These are stored as numbers, so don't change their order. NotStarted and Completed are the times around the ranges.
enum class ScheduleRangeType : std::uint8_t { Undefined, NotStarted, Active, Gap, Completed };

// What is running in a schedule: one of its ranges, or the time before the first or after the last of them.
struct ScheduleRangeState {
  int Index = 0;               // its position in Ranges, or -1 before the start and after the end
  std::int64_t NextTs = 0;     // when it ends
  std::int64_t TotalTime = 0;  // how long it is
  ScheduleRangeType Type = ScheduleRangeType::Undefined;

  std::int64_t GetRemainingTime(std::int64_t ts) const { return NextTs - ts; }
  auto operator<=>(const ScheduleRangeState&) const = default;
  std::string ToString() const;
};

struct ScheduleState {
  std::int64_t Cycle = 0;  // how often all ranges have been repeated; -1 before the start, and 1 after the end
  ScheduleRangeState RangeState;

  auto operator<=>(const ScheduleState&) const = default;
  std::string ToString() const;
};

// A part of a schedule: either a time when the event or offer is active, or a break.
struct ScheduleRange {
  virtual ~ScheduleRange() = default;

  std::int64_t Value = 0;  // how long it is, in milliseconds

  virtual ScheduleRangeType Type() const = 0;

  static void DeclareFields(Fields<ScheduleRange> fields);
  static void DeclareVariants(Variants<std::shared_ptr<const ScheduleRange>> variants);
};

struct ScheduleDuration : ScheduleRange {
  ScheduleRangeType Type() const override { return ScheduleRangeType::Active; }
};

struct ScheduleGap : ScheduleRange {
  ScheduleRangeType Type() const override { return ScheduleRangeType::Gap; }
};

struct ScheduleDescription : Description {
  using Description::Description;

  AmountPointer StartTs;
  bool Repeatable = false;
  std::vector<std::shared_ptr<const ScheduleRange>> Ranges;

  std::int64_t GetTotalDuration() const;
  // Throws an InvalidOperationError if the schedule repeats ranges that all have the length 0.
  ScheduleState Calculate(IUser& user, std::int64_t ts) const;

  static void DeclareFields(Fields<ScheduleDescription> fields);
};

}  // namespace Zendrik::Shared
