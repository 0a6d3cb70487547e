#include "Orvane.Local.Shared/Schedules/ScheduleData.h"

#include <algorithm>

#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

ScheduleStateData::ScheduleStateData(IUser& user, const ScheduleDescription& description)
    : Description(description), _user(user) {
  const Nesting nesting(description);  // throws an error if the starts of schedules depend on each other in a circle
  // The start may depend on the player's state. _start observes this, and calls Recompute whenever it changes.
  _start.AddDependedData(user, *description.StartTs);
  _start.OnUpdated.Subscribe(Framework::On<&ScheduleStateData::Recompute>(this));
  Recompute();
}

ScheduleStateData::~ScheduleStateData() {
  if (_timer) _timer->Stop();
}

void ScheduleStateData::Recompute() {
  TimeData& time = _user.Time();
  _value = Description.Calculate(_user, time.Now());

  if (_timer) _timer->Stop();
  _timer.reset();
  const bool changesAgain = _value.RangeState.Type != ScheduleRangeType::Completed;
  if (changesAgain) {
    _timer = time.StartTimer(_value.RangeState.NextTs);
    _timer->OnCompleted([this] { Recompute(); });
  }
  Changed.Raise();
}

void ScheduleStateData::WriteBinary(Framework::BinaryWriteStream&) const {
  throw Framework::NotSupportedError();
}

Framework::IValue ScheduleStateData::WriteValue() const {
  throw Framework::NotSupportedError();
}

bool ScheduleStateData::TryReadBinary(Framework::BinaryReadStream&, BinaryForm) {
  throw Framework::NotSupportedError();
}

bool ScheduleStateData::TryReadValue(const Framework::IValue&) {
  throw Framework::NotSupportedError();
}

ScheduleStateData& ScheduleData::GetOrCreate(const ScheduleDescription& schedule) {
  for (const auto& state : _states) {
    if (&state->Description == &schedule) return *state;
  }

  // The constructor may add another schedule to the list, because one schedule can begin when another ends.
  auto created = std::make_unique<ScheduleStateData>(_user, schedule);
  ScheduleStateData& state = *_states.emplace_back(std::move(created));
  if (_active) state.Activate();
  return state;
}

// Schedules whose present range ends first come first.
std::vector<ScheduleStateData*> ScheduleData::Ordered() const {
  std::vector<ScheduleStateData*> ordered;
  for (const auto& state : _states) ordered.push_back(state.get());

  // Client and server may have created the states in different orders. So if two end together, their index decides.
  std::ranges::sort(ordered, {}, [](const ScheduleStateData* state) {
    return std::pair(state->Value().RangeState.NextTs, state->Description.Index());
  });
  return ordered;
}

void ScheduleData::Activate() {
  if (_active) return;
  _active = true;
  // The loop goes by index, because the list may grow meanwhile: a handler may ask for the state of another schedule.
  for (std::size_t i = 0; i < _states.size(); ++i) _states[i]->Activate();
}

void ScheduleData::Deactivate() {
  if (!_active) return;
  _active = false;
  for (const auto& state : _states) state->Deactivate();
}

}  // namespace Zendrik::Shared
