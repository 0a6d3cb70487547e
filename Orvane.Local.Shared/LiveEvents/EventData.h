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

// The player's record of a live event: whether it is open, and whether they have looked at it. Between Attach and
// Detach, the event opens and closes by itself. It is open while its Requirement is met and Validate returns true.
struct EventData : CompositeData {
  static std::unique_ptr<EventData> CreateData(IUser& user, const EventDescription& description);

  IUser& User;
  const EventDescription& Description;
  BoolData Active{*this, "is_active"};
  BoolData Seen{*this, "seen"};  // the player has looked at the event since it was last reset

  // The argument says whether the event is open.
  Framework::Event<bool> OnStateChanged;

  bool IsActive() const { return Active.Value(); }
  // Unlike Open and Close, this neither resets the event nor gives a reward.
  void SetIsActive(bool isActive);
  virtual std::int64_t GetRemainingTime() = 0;  // in milliseconds

  // The event may open or close at once, before Attach returns.
  void Attach();
  // Called when the player leaves the game. An open event remains open.
  void Detach();
  // These reset the event, and award its reward for opening or closing, unless it is already open or closed.
  void Open();
  void Close();
  void SetState(bool isOpen) {
    if (isOpen) {
      Open();
    } else {
      Close();
    }
  }

 protected:
  EventData(IUser& user, const EventDescription& description) : User(user), Description(description) {}

  void Reset();

  // Called when the event's requirement begins to be met (OnAttach), or isn't met any more (OnDetach).
  virtual void OnAttach() = 0;
  virtual void OnDetach() = 0;
  virtual void OnOpen() {}
  virtual void OnClose() {}
  virtual void OnReset() {}
  // Adds to the observer everything on which Validate depends. Whenever some of it changes, Validate is called again.
  virtual void RegisterValidationDependencies(Observer& observer) = 0;
  // Returns whether the event should be open now.
  virtual bool Validate() { return GetRemainingTime() > 0; }

 private:
  void OnRequirementChanged(bool, bool isMet);
  void Revalidate() { SetState(Validate()); }

  std::unique_ptr<StateObserver> _requirement;
  std::unique_ptr<Observer> _validation;  // calls Revalidate; null while the requirement isn't met
};

// A boost. It is open while the counter Timer has time left.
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

// `Quest` gives the prizes for building the base.
struct BaseRushEventData : MiniEventData {
  BaseRushEventData(IUser& user, const BaseRushEventDescription& description);

  QuestData& Quest;
};

struct MegaHeistEventData : MiniEventData {
  using MiniEventData::MiniEventData;
};

// A season of the albums. It is reset whenever the next season begins.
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

// The base of the hunt and of tournaments, which are open during the active ranges of their schedule. The player can
// only reach milestones while the event is open.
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
  // When the schedule gets to its next range, the round of the event is over. If the next round has begun already,
  // Revalidate then opens the event again.
  void OnScheduleChanged(const ScheduleDescription&, const ScheduleState&) { Close(); }

  Framework::Subscription _scheduleChanged;
};

// The player's record of the hunt.
struct PveEventData : ScheduleEventData {
  PveEventData(IUser& user, const PveEventDescription& description)
      : ScheduleEventData(user, description), Description(description) {}

  const PveEventDescription& Description;

 private:
  void OnReset() override;
  // The event stays open until its round is over, even if the player has reached all milestones. If it closed earlier,
  // its milestones would be reset, and the player could get their prizes again.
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
