#pragma once

#include <cstdint>
#include <string_view>

#include "Orvane.Local.Shared/Schedules/ScheduleData.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"

namespace Zendrik::Shared {

// Tells its owner when a schedule has moved on. As a leaf it is the time at which the schedule was last seen, so what
// happened while the player was away is told at the next activation.
struct ScheduleComponent : LongData {
  ScheduleComponent(CompositeData& record, const char* key, IUser& user, std::string_view scheduleId);

  // Before the new time is stored.
  Framework::Event<const ScheduleDescription&, const ScheduleState&> OnChanged;

  const ScheduleDescription& Description() const { return _state.Description; }
  const ScheduleState& State() const { return _state.Value(); }
  // As it was last seen.
  ScheduleState TsState() const { return Description().Calculate(_user, Value()); }
  bool IsChanged() const { return State() != TsState(); }
  bool IsDuration() const { return State().RangeState.Type == ScheduleRangeType::Active; }
  // Of the active range; otherwise 0.
  std::int64_t GetRemainingTime() const;

  void Activate();
  void Deactivate() { _observer.Deactivate(); }

 private:
  void UpdateState();

  IUser& _user;
  ScheduleStateData& _state;
  Observer _observer;
};

}  // namespace Zendrik::Shared
