#pragma once

#include <optional>

#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"

namespace Zendrik::Shared {

// Changes by itself when a range of the schedule ends. Observers can watch this, but it isn't stored or sent.
struct ScheduleStateData : BasePrimitiveData {
  ScheduleStateData(IUser& user, const ScheduleDescription& description);
  ~ScheduleStateData() override;

  const ScheduleDescription& Description;

  const ScheduleState& Value() const { return _value; }
  // Between Activate and Deactivate, this object notices if the schedule's start changes, which is an amount.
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

struct ScheduleData {
  explicit ScheduleData(IUser& user) : _user(user) {}

  // The returned object exists as long as the player's state.
  ScheduleStateData& GetOrCreate(const ScheduleDescription& schedule);
  // States whose range ends first come first.
  std::vector<ScheduleStateData*> Ordered() const;

  void Activate();
  void Deactivate();

 private:
  IUser& _user;
  std::vector<std::unique_ptr<ScheduleStateData>> _states;  // in the order in which they were created
  bool _active = false;
};

}  // namespace Zendrik::Shared
