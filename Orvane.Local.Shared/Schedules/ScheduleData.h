#pragma once

#include <optional>

#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"

namespace Zendrik::Shared {

// The current state of a schedule for one player. When a range of the schedule ends, this changes to the next one by
// itself. Observers can watch it like a part of the player's state, but it isn't stored or sent.
struct ScheduleStateData : BasePrimitiveData {
  ScheduleStateData(IUser& user, const ScheduleDescription& description);
  ~ScheduleStateData() override;

  const ScheduleDescription& Description;

  const ScheduleState& Value() const { return _value; }
  // The start of a schedule is an amount, which may change. This object only notices such a change between Activate and
  // Deactivate.
  void Activate() { _start.Activate(); }
  void Deactivate() { _start.Deactivate(); }

  void WriteBinary(Framework::BinaryWriteStream& stream) const override;
  Framework::IValue WriteValue() const override;
  bool TryReadBinary(Framework::BinaryReadStream& stream, BinaryForm form) override;
  bool TryReadValue(const Framework::IValue& value) override;

 private:
  void Recompute();

  IUser& _user;
  Observer _start;
  ScheduleState _value;
  std::optional<Framework::Timer> _timer;
};

// Holds the state of each schedule that is used by something, such as an event or an offer.
struct ScheduleData {
  explicit ScheduleData(IUser& user) : _user(user) {}

  // Returns the state of this schedule, and creates it at the first call. The returned object exists as long as the
  // player's state.
  ScheduleStateData& GetOrCreate(const ScheduleDescription& schedule);
  // Returns all states. Those whose range ends first come first.
  std::vector<ScheduleStateData*> Ordered() const;

  void Activate();
  void Deactivate();

 private:
  IUser& _user;
  std::vector<std::unique_ptr<ScheduleStateData>> _states;  // in the order in which they were created
  bool _active = false;
};

}  // namespace Zendrik::Shared
