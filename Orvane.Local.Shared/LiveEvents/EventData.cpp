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

// Calls OnRequirementChanged at once, and whenever the requirement begins or ceases to be met.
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

// While the requirement is met, Validate decides whether the event is open.
void EventData::OnRequirementChanged(bool, bool isMet) {
  const Nesting nesting(Description);  // throws an error if the rewards of events open each other in a circle
  if (!isMet) {
    _validation = nullptr;
    Close();
    OnDetach();
    return;
  }

  _validation = std::make_unique<Observer>();
  RegisterValidationDependencies(*_validation);
  _validation->Activate();
  // Only after Activate, which would otherwise call Revalidate once for each observed value.
  _validation->OnUpdated.Subscribe(On<&EventData::Revalidate>(this));

  // OnAttach lets the event follow its schedule. If a new range has begun there, this already opens the event. The
  // OpenReward may then change the player's state so that the requirement isn't met any more. In this case, the event
  // is closed again, and _validation is null.
  OnAttach();
  if (_validation) Revalidate();  // opens the event in all other cases, if it should be open now
}

void EventData::Reset() {
  Seen.SetValue(false);
  Description.ResetReward->Award(User);
  OnReset();
}

// Reset removes what remains from the last time that the event was open.
void EventData::Open() {
  if (IsActive()) return;
  Reset();
  Description.OpenReward->Award(User);
  SetIsActive(true);
  OnOpen();
}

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

// Mini events are boosts, which are open while their timer has time left. Each active range of the schedule adds some.
void MiniEventData::OnAttach() {
  // If a range has begun while the player was away, its time is added now.
  if (Schedule.IsChanged()) AddTimeBySchedule();
  Schedule.Activate();
  _scheduleChanged = Schedule.OnChanged.Listen(On<&MiniEventData::OnScheduleChanged>(this));

  // Time is only added while AddTimeByScheduleRequirement is met. If that only happens in the middle of a range,
  // OnAddTimeRequirementChanged adds the time.
  _addTimeRequirement = Description.AddTimeByScheduleRequirement->Observe(User);
  _addTimeRequirement->Activate();
  // Only after Activate, which reports the present value as a change. The time would otherwise be added again whenever
  // the player comes back.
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

// The boost opens, or stays open for longer.
void MiniEventData::AddTime() {
  // Read now, because the event may open as soon as the timer changes, which sets `Seen` to false.
  const bool wasSeen = Seen.Value();
  const std::int64_t timeLeft = Timer.Amount();
  Timer.SetAmount(timeLeft + Description.DurationAmount->GetLong(User));

  // DurationAmount fills the timer up to the end of the schedule's range. If it now ends just then, the boost counts as
  // new, and the player hasn't seen it yet. If it ends later, `Seen` stays as it is.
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

// Called when the event's requirement begins to be met.
void ScheduleEventData::OnAttach() {
  // If another round has begun while the player was away, the player begins again without points.
  if (Schedule.IsChanged()) Reset();
  Schedule.Activate();
  _scheduleChanged = Schedule.OnChanged.Listen(On<&ScheduleEventData::OnScheduleChanged>(this));

  // OnOpen usually activates the milestones, but isn't called if the event is still open from the player's last visit.
  // If it has only opened now, because Revalidate observes the schedule, they are activated twice, which does no harm.
  if (IsActive()) Milestones.Activate();
}

void ScheduleEventData::OnDetach() {
  Schedule.Deactivate();
  _scheduleChanged = {};
  Milestones.Deactivate();
}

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
