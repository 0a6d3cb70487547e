#pragma once

#include <compare>

#include "Orvane.Local.Shared/Amounts/Amount.h"

// Timetables: a start, and ranges that follow each other, once or for ever. A range's start is in it and its end is
// not.
namespace Zendrik::Shared {

// The configuration stores these as bytes.
enum class ScheduleRangeType : std::uint8_t { Undefined, NotStarted, Active, Gap, Completed };

struct ScheduleRangeState {
  int Index = 0;            // in the ranges; -1 before the start and after the end
  std::int64_t NextTs = 0;  // when it ends
  std::int64_t TotalTime = 0;
  ScheduleRangeType Type = ScheduleRangeType::Undefined;

  std::int64_t GetRemainingTime(std::int64_t ts) const { return NextTs - ts; }
  auto operator<=>(const ScheduleRangeState&) const = default;
  std::string ToString() const;
};

// Where a schedule stands at some time.
struct ScheduleState {
  std::int64_t Cycle = 0;  // -1 before the start, 1 after the end
  ScheduleRangeState RangeState;

  auto operator<=>(const ScheduleState&) const = default;
  std::string ToString() const;
};

struct ScheduleRange {
  virtual ~ScheduleRange() = default;

  std::int64_t Value = 0;  // its length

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
  // One that repeats and has no length has no state from its start on, and throws an InvalidOperationError.
  ScheduleState Calculate(IUser& user, std::int64_t ts) const;

  static void DeclareFields(Fields<ScheduleDescription> fields);
};

}  // namespace Zendrik::Shared
