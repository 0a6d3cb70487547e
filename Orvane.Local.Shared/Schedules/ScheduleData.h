#pragma once

#include <optional>

#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"

namespace Zendrik::Shared {

// Where one schedule stands for a player, kept up to date by the player's time. Changed is raised whenever it is worked
// out anew. It is observed like a leaf, but no part of the state: writing or reading it throws a NotSupportedError.
struct ScheduleStateData : BasePrimitiveData {
  ScheduleStateData(IUser& user, const ScheduleDescription& description);
  ~ScheduleStateData() override;

  const ScheduleDescription& Description;

  const ScheduleState& Value() const { return _value; }
  // While active it also follows what its start is worked out from.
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

// The states of the schedules that a player's quests, events, offers and amounts use.
struct ScheduleData {
  explicit ScheduleData(IUser& user) : _user(user) {}

  // The state lives as long as the player's.
  ScheduleStateData& GetOrCreate(const ScheduleDescription& schedule);
  // By the time of their next change, then in the order of the configuration.
  std::vector<ScheduleStateData*> Ordered() const;

  void Activate();
  void Deactivate();

 private:
  IUser& _user;
  std::vector<std::unique_ptr<ScheduleStateData>> _states;  // in the order of their making
  bool _active = false;
};

}  // namespace Zendrik::Shared
