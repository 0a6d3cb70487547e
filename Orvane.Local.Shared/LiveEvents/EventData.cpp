#include "Orvane.Local.Shared/LiveEvents/EventData.h"

#include <fmt/format.h>

#include <cstdint>
#include <memory>

#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

using Framework::On;

// Creates the record of an event, of the class that belongs to the event's kind.
std::unique_ptr<EventData> EventData::CreateData(IUser& user, const EventDescription& description) {
  if (const auto* pve = dynamic_cast<const PveEventDescription*>(&description)) {
    return std::make_unique<PveEventData>(user, *pve);
  }
  if (const auto* tournament = dynamic_cast<const TournamentEventDescription*>(&description)) {
    return std::make_unique<TournamentEventData>(user, *tournament);
  }
  if (const auto* rush = dynamic_cast<const BaseRushEventDescription*>(&description)) {
    return std::make_unique<BaseRushEventData>(user, *rush);
  }
  if (const auto* heist = dynamic_cast<const MegaHeistEventDescription*>(&description)) {
    return std::make_unique<MegaHeistEventData>(user, *heist);
  }
  if (const auto* album = dynamic_cast<const AlbumEventDescription*>(&description)) {
    return std::make_unique<AlbumEventData>(user, *album);
  }
  // This comes last, because base rushes and mega heists are mini events too.
  if (const auto* mini = dynamic_cast<const MiniEventDescription*>(&description)) {
    return std::make_unique<MiniEventData>(user, *mini);
  }
  throw Framework::NotSupportedError(fmt::format("type of {} not supported", Framework::TypeName(typeid(description))));
}

void EventData::SetIsActive(bool isActive) {
  Active.SetValue(isActive);
  OnStateChanged.Raise(isActive);
}

// Observes whether the event's requirement is met. OnRequirementChanged is called at once, and after each change.
void EventData::Attach() {
  _requirement = Description.Requirement->Observe(User);
  _requirement->OnValueChanged.Subscribe(On<&EventData::OnRequirementChanged>(this));
  _requirement->Activate();
}

void EventData::Detach() {
  _requirement = nullptr;
  const bool wasRequirementMet = _validation != nullptr;
  _validation = nullptr;
  if (wasRequirementMet) OnDetach();
}

// While the requirement is met, Validate decides whether the event is open. While it isn't met, the event is closed.
void EventData::OnRequirementChanged(bool, bool isMet) {
  const Nesting nesting(Description);  // throws an error if the rewards of events open each other in a circle
  if (!isMet) {
    _validation = nullptr;
    Close();
    OnDetach();
    return;
  }

  // From now on, Revalidate opens or closes the event whenever something changes on which Validate depends. It is
  // subscribed only after Activate, which would otherwise call it once for each observed value.
  _validation = std::make_unique<Observer>();
  RegisterValidationDependencies(*_validation);
  _validation->Activate();
  _validation->OnUpdated.Subscribe(On<&EventData::Revalidate>(this));

  // OnAttach may open the event and award its OpenReward. This reward may change the player's state so that the event's
  // requirement isn't met any more. The event has then been closed again, and _validation is null.
  OnAttach();
  if (_validation) Revalidate();
}

void EventData::Reset() {
  Seen.SetValue(false);
  Description.ResetReward->Award(User);
  OnReset();
}

// Opens the event, and awards its OpenReward. Before that, Reset removes what remains from the last time that the event
// was open.
void EventData::Open() {
  if (IsActive()) return;
  Reset();
  Description.OpenReward->Award(User);
  SetIsActive(true);
  OnOpen();
}

// Closes the event, and awards its CloseReward.
void EventData::Close() {
  if (!IsActive()) return;
  Reset();
  Description.CloseReward->Award(User);
  SetIsActive(false);
  OnClose();
}

MiniEventData::MiniEventData(IUser& user, const MiniEventDescription& description)
    : EventData(user, description), Description(description), Timer(user.GetCounter(description.Timer)) {}

std::int64_t MiniEventData::GetRemainingTime() {
  return Timer.Amount();
}

// Called when the boost's requirement begins to be met. From now on, the schedule adds time to the boost.
void MiniEventData::OnAttach() {
  // If a new range of the schedule has begun while the player was away, the boost gets the time for it now.
  if (Schedule.IsChanged()) AddTimeBySchedule();
  Schedule.Activate();
  _scheduleChanged = Schedule.OnChanged.Listen(On<&MiniEventData::OnScheduleChanged>(this));

  // OnAddTimeRequirementChanged adds time to the boost when AddTimeByScheduleRequirement begins to be met. It is
  // subscribed only after Activate, which would otherwise call it, and so add the time again whenever the player comes
  // back.
  _addTimeRequirement = Description.AddTimeByScheduleRequirement->Observe(User);
  _addTimeRequirement->Activate();
  _addTimeRequirement->OnValueChanged.Subscribe(On<&MiniEventData::OnAddTimeRequirementChanged>(this));
  SetState(Validate());
}

void MiniEventData::OnDetach() {
  Schedule.Deactivate();
  _scheduleChanged = {};
  _addTimeRequirement = nullptr;
}

void MiniEventData::RegisterValidationDependencies(Observer& observer) {
  observer.AddDependedData(User.Time()).AddDependedData(Timer);
}

void MiniEventData::OnAddTimeRequirementChanged(bool, bool isMet) {
  if (isMet && Schedule.IsDuration()) AddTime();
}

void MiniEventData::AddTimeBySchedule() {
  if (Schedule.IsDuration() && Description.AddTimeByScheduleRequirement->IsMet(User)) AddTime();
}

// Adds the time that one range of the schedule brings (DurationAmount) to the timer. This opens the boost, or keeps it
// open for longer.
void MiniEventData::AddTime() {
  const bool wasSeen = Seen.Value();
  const std::int64_t timeLeft = Timer.Amount();
  Timer.SetAmount(timeLeft + Description.DurationAmount->GetLong(User));

  // `Seen` says whether the player has looked at this boost. When a boost begins, they haven't. But if they had won
  // extra time before, the boost is still open, and `Seen` stays as it is. The timer then has more time left than the
  // range of the schedule.
  Seen.SetValue(wasSeen && Timer.Amount() > Schedule.GetRemainingTime());
}

BaseRushEventData::BaseRushEventData(IUser& user, const BaseRushEventDescription& description)
    : MiniEventData(user, description), Quest(user.GetQuest(description.Quest)) {}

void AlbumEventData::OnAttach() {
  // If another season has begun while the player was away, the albums are emptied now.
  if (Schedule.IsChanged() && Schedule.IsDuration()) Reset();
  Schedule.Activate();
  _scheduleChanged = Schedule.OnChanged.Listen(On<&AlbumEventData::OnScheduleChanged>(this));
}

void AlbumEventData::OnDetach() {
  Schedule.Deactivate();
  _scheduleChanged = {};
}

void AlbumEventData::RegisterValidationDependencies(Observer& observer) {
  observer.AddDependedData(User.Time());
}

ScheduleEventData::ScheduleEventData(IUser& user, const ScheduleEventDescription& description)
    : EventData(user, description),
      Schedule(*this, "schedule", user, description.Schedule),
      Milestones(*this, "milestones", user, description.Milestones) {}

// Called when the event's requirement begins to be met. From now on, the event follows its schedule.
void ScheduleEventData::OnAttach() {
  // If another round has begun while the player was away, the player begins again without points.
  if (Schedule.IsChanged()) Reset();
  Schedule.Activate();
  _scheduleChanged = Schedule.OnChanged.Listen(On<&ScheduleEventData::OnScheduleChanged>(this));

  // The event may still be open from the last time that the player was here. In that case, OnOpen isn't called again.
  // So the milestones, which OnOpen usually activates, are activated here.
  if (IsActive()) Milestones.Activate();
}

void ScheduleEventData::OnDetach() {
  Schedule.Deactivate();
  _scheduleChanged = {};
  Milestones.Deactivate();
}

// The player begins again without points, and with the first milestone.
void PveEventData::OnReset() {
  User.GetCounter(Description.Counter).SetAmount(0);
  Milestones.Reset();
}

void TournamentEventData::OnReset() {
  Milestones.Reset();
  const TournamentDescription& tournament = User.Metadata().Tournaments.Get(Description.Tournament);
  User.GetCounter(tournament.PointsCounter).SetAmount(0);
}

}  // namespace Zendrik::Shared
