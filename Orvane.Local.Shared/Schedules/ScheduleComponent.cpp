#include "Orvane.Local.Shared/Schedules/ScheduleComponent.h"

#include <cstdint>
#include <string_view>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Schedules/ScheduleData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

ScheduleComponent::ScheduleComponent(CompositeData& record, const char* key, IUser& user, std::string_view scheduleId)
    : LongData(record, key, 0, MaxLong),
      _user(user),
      _state(user.Time().Schedule().GetOrCreate(user.Metadata().Schedules.Get(scheduleId))) {
  _observer.AddDependedData(_state).OnUpdated.Subscribe(Framework::On<&ScheduleComponent::UpdateState>(this));
}

std::int64_t ScheduleComponent::GetRemainingTime() const {
  if (!IsDuration()) return 0;
  return State().RangeState.GetRemainingTime(_user.Time().Now());
}

void ScheduleComponent::Activate() {
  UpdateState();  // a new range may have begun while the player was away
  _observer.Activate();
}

// The time is stored only after the handlers, which may call TsState to work out the previous state from it.
void ScheduleComponent::UpdateState() {
  if (!IsChanged()) return;
  OnChanged.Raise(Description(), State());
  SetValue(_user.Time().Now());
}

}  // namespace Zendrik::Shared
