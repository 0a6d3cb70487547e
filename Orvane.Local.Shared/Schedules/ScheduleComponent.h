#pragma once

#include <cstdint>
#include <string_view>

#include "Orvane.Local.Shared/Schedules/ScheduleData.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"

namespace Zendrik::Shared {

// Tells its owner, such as an event or an offer, when a new range of its schedule has begun. This component stores when
// it last looked at the schedule. So if a range has begun while the player was away, Activate tells the owner at once.
struct ScheduleComponent : LongData {
  ScheduleComponent(CompositeData& record, const char* key, IUser& user, std::string_view scheduleId);

  // The handlers can call TsState to get the state that the schedule had before.
  Framework::Event<const ScheduleDescription&, const ScheduleState&> OnChanged;

  const ScheduleDescription& Description() const { return _state.Description; }
  const ScheduleState& State() const { return _state.Value(); }
  // The state that the schedule had when this component last looked at it.
  ScheduleState TsState() const { return Description().Calculate(_user, Value()); }
  bool IsChanged() const { return State() != TsState(); }
  // An active range is running, not a gap.
  bool IsDuration() const { return State().RangeState.Type == ScheduleRangeType::Active; }
  // The rest of the active range in milliseconds, or 0 if there is none now.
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
