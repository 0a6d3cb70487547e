#pragma once

#include <cstdint>
#include <memory>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Orvane.Local.Shared/LiveEvents/MilestonesComponent.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Schedules/ScheduleComponent.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"

namespace Zendrik::Shared {

// An event opens and closes by itself, from the player's state alone: while its requirement holds it watches what its
// kind depends on, and otherwise it is closed.
struct EventData : CompositeData {
  static std::unique_ptr<EventData> CreateData(IUser& user, const EventDescription& description);

  IUser& User;
  const EventDescription& Description;
  BoolData Active{*this, "is_active"};
  BoolData Seen{*this, "seen"};  // since the last reset

  Framework::Event<bool> OnStateChanged;

  bool IsActive() const { return Active.Value(); }
  // The flag alone, without a reset or a reward.
  void SetIsActive(bool isActive);
  virtual std::int64_t GetRemainingTime() = 0;

  void Attach();
  // It stays as open or closed as it is.
  void Detach();
  // Each resets the event and awards its reward, unless the event is in that state already.
  void Open();
  void Close();
  void SetState(bool isOpen) { isOpen ? Open() : Close(); }

 protected:
  EventData(IUser& user, const EventDescription& description) : User(user), Description(description) {}

  void Reset();

  // The requirement has begun to hold, or has ceased to.
  virtual void OnAttach() = 0;
  virtual void OnDetach() = 0;
  virtual void OnOpen() {}
  virtual void OnClose() {}
  virtual void OnReset() {}
  // What has Validate asked again when it changes.
  virtual void RegisterValidationDependencies(Observer& observer) = 0;
  // Whether it should be open.
  virtual bool Validate() { return GetRemainingTime() > 0; }

 private:
  void OnRequirementChanged(bool, bool isMet);
  void Revalidate() { SetState(Validate()); }

  std::unique_ptr<StateObserver> _requirement;
  std::unique_ptr<Observer> _validation;
};

// Its time is the amount of a counter.
struct MiniEventData : EventData {
  MiniEventData(IUser& user, const MiniEventDescription& description);

  const MiniEventDescription& Description;
  ScheduleComponent Schedule{*this, "schedule", User, Description.Schedule};
  ICounterData& Timer;

  std::int64_t GetRemainingTime() override;

 private:
  void OnAttach() override;
  void OnDetach() override;
  void RegisterValidationDependencies(Observer& observer) override;
  void OnScheduleChanged(const ScheduleDescription&, const ScheduleState&) { AddTimeBySchedule(); }
  void OnAddTimeRequirementChanged(bool, bool isMet);
  void AddTimeBySchedule();
  void AddTime();

  Framework::Subscription _scheduleChanged;
  std::unique_ptr<StateObserver> _addTimeRequirement;
};

struct BaseRushEventData : MiniEventData {
  BaseRushEventData(IUser& user, const BaseRushEventDescription& description);

  QuestData& Quest;
};

struct MegaHeistEventData : MiniEventData {
  using MiniEventData::MiniEventData;
};

// Is reset by every change of its schedule.
struct AlbumEventData : EventData {
  AlbumEventData(IUser& user, const AlbumEventDescription& description)
      : EventData(user, description), Description(description) {}

  const AlbumEventDescription& Description;
  ScheduleComponent Schedule{*this, "schedule", User, Description.Schedule};

  std::int64_t GetRemainingTime() override { return Schedule.GetRemainingTime(); }

 private:
  void OnAttach() override;
  void OnDetach() override;
  void RegisterValidationDependencies(Observer& observer) override;
  void OnScheduleChanged(const ScheduleDescription&, const ScheduleState&) { Reset(); }

  Framework::Subscription _scheduleChanged;
};

// Its milestones run while it is open.
struct ScheduleEventData : EventData {
  ScheduleComponent Schedule;
  Child<MilestonesComponent> Milestones;

  std::int64_t GetRemainingTime() override { return Schedule.GetRemainingTime(); }

 protected:
  ScheduleEventData(IUser& user, const ScheduleEventDescription& description);

 private:
  void OnAttach() override;
  void OnDetach() override;
  void OnOpen() override { Milestones.Activate(); }
  void OnClose() override { Milestones.Deactivate(); }
  void RegisterValidationDependencies(Observer& observer) override { observer.AddDependedData(Schedule); }
  // A clock that jumps over the gap ends the round all the same. The validation then opens the next one.
  void OnScheduleChanged(const ScheduleDescription&, const ScheduleState&) { Close(); }

  Framework::Subscription _scheduleChanged;
};

struct PveEventData : ScheduleEventData {
  PveEventData(IUser& user, const PveEventDescription& description)
      : ScheduleEventData(user, description), Description(description) {}

  const PveEventDescription& Description;

 private:
  void OnReset() override;
  // Closing resets the chain, which could then be paid again: a finished one waits for the end of its round.
  bool Validate() override { return GetRemainingTime() > 0 && (Milestones.TryGetActiveMilestone() || IsActive()); }
};

struct TournamentEventData : ScheduleEventData {
  TournamentEventData(IUser& user, const TournamentEventDescription& description)
      : ScheduleEventData(user, description), Description(description) {}

  const TournamentEventDescription& Description;

 private:
  void OnReset() override;
};

}  // namespace Zendrik::Shared
