#pragma once

#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// The last millisecond of the year 9999, in every time zone: later than anything.
inline constexpr std::int64_t NeverTs = 253402300799999;
inline constexpr std::int64_t DayMs = 86'400'000;

// The one clock of the rules: a value of the state, in milliseconds since 1970 UTC. The client sets it every frame, the
// server to the time of each message.
struct TimeData : CompositeData {
  explicit TimeData(IUser& user);
  ~TimeData() override;

  LongData CurrentTime{*this, "current_time", 0, NeverTs};
  // When each stored timer is due.
  DictionaryData<std::string, LongData> TimersData{
      *this, "timers", MaxInt, {}, [](std::string_view) { return LongData(0, MaxLong); }};

  std::int64_t Now() const { return CurrentTime.Value(); }
  ScheduleData& Schedule() const { return *_schedule; }

  // Not part of the state: it completes inside the first store of a time at or after this one.
  Framework::Timer StartTimer(std::int64_t time) { return _timers.StartTimer(time); }

  // Gives the time at which it is due. An id that is there already throws a DuplicateKeyError.
  std::int64_t StartStoredTimer(std::string_view id, std::int64_t duration);
  bool IsStoredTimerCompleted(std::string_view id) const;
  bool HasStoredTimer(std::string_view id) const { return TimersData.ContainsKey(id); }
  void RemoveStoredTimer(std::string_view id) {
    TimersData.Remove(id);
    TimersData.CloseFreeSlots();
  }

 private:
  void OnTimeChanged();

  Framework::SetNow _clock;
  Framework::Timers _timers{_clock};
  std::unique_ptr<ScheduleData> _schedule;
};

}  // namespace Zendrik::Shared
