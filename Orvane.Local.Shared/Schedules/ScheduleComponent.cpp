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
  return IsDuration() ? State().RangeState.GetRemainingTime(_user.Time().Now()) : 0;
}

void ScheduleComponent::Activate() {
  UpdateState();
  _observer.Activate();
}

void ScheduleComponent::UpdateState() {
  if (!IsChanged()) return;
  OnChanged.Raise(Description(), State());
  SetValue(_user.Time().Now());
}

}  // namespace Zendrik::Shared
