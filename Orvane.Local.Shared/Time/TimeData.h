#pragma once

#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// A time that never comes: the last millisecond of the year 9999, in UTC.
inline constexpr std::int64_t NeverTs = 253402300799999;

inline constexpr std::int64_t DayMs = 86'400'000;

// In milliseconds since 1970 (UTC). This is the only clock that the rules may use. The client sets it in every frame.
// The server takes it from the client's messages, so that its rules come to the same result.
struct TimeData : CompositeData {
  explicit TimeData(IUser& user);
  ~TimeData() override;

  LongData CurrentTime{*this, "current_time", 0, NeverTs};
  // The stored timers by their ids, with the times at which they are over.
  DictionaryData<std::string, LongData> TimersData{
      *this, "timers", MaxInt, {}, [](std::string_view) { return LongData(0, MaxLong); }};

  std::int64_t Now() const { return CurrentTime.Value(); }
  ScheduleData& Schedule() const { return *_schedule; }

  // Unlike the stored timers below, this timer isn't a part of the player's state, and ends with the game.
  Framework::Timer StartTimer(std::int64_t time) { return _timers.StartTimer(time); }

  // Returns the time at which the timer is over. Throws a DuplicateKeyError if there is already one with this id.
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
