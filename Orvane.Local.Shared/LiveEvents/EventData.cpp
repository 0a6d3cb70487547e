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
  if (const auto* pve = dynamic_cast<const PveEventDescription*>(&description))
    return std::make_unique<PveEventData>(user, *pve);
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
  if (const auto* mini = dynamic_cast<const MiniEventDescription*>(&description))
    return std::make_unique<MiniEventData>(user, *mini);
  throw Framework::NotSupportedError(fmt::format("type of {} not supported", Framework::TypeName(typeid(description))));
}

void EventData::SetIsActive(bool isActive) {
  Active.SetValue(isActive);
  OnStateChanged.Raise(isActive);
}

void EventData::Attach() {
  _requirement = Description.Requirement->Observe(User);
  _requirement->OnValueChanged.Subscribe(On<&EventData::OnRequirementChanged>(this));
  _requirement->Activate();
}

void EventData::Detach() {
  _requirement = nullptr;
  if (std::exchange(_validation, nullptr)) OnDetach();
}

void EventData::OnRequirementChanged(bool, bool isMet) {
  const Nesting nesting(Description);
  if (!isMet) {
    _validation = nullptr;
    Close();
    OnDetach();
    return;
  }
  _validation = std::make_unique<Observer>();
  RegisterValidationDependencies(*_validation);
  _validation->Activate();
  _validation->OnUpdated.Subscribe(On<&EventData::Revalidate>(this));
  OnAttach();
  // A reward of the opening may have ended the requirement.
  if (_validation) Revalidate();
}

void EventData::Reset() {
  Seen.SetValue(false);
  Description.ResetReward->Award(User);
  OnReset();
}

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

void MiniEventData::OnAttach() {
  if (Schedule.IsChanged()) AddTimeBySchedule();
  Schedule.Activate();
  _scheduleChanged = Schedule.OnChanged.Listen(On<&MiniEventData::OnScheduleChanged>(this));

  // Subscribed after the activation: a requirement that holds already adds no time.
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

void MiniEventData::AddTime() {
  const bool wasSeen = Seen.Value();
  const std::int64_t left = Timer.Amount();
  Timer.SetAmount(left + Description.DurationAmount->GetLong(User));
  // It goes on where won time has kept it open, for by that it outlasts the range. A clock that has jumped past such
  // time closes it and opens it again on the way.
  Seen.SetValue(wasSeen && Timer.Amount() > Schedule.GetRemainingTime());
}

BaseRushEventData::BaseRushEventData(IUser& user, const BaseRushEventDescription& description)
    : MiniEventData(user, description), Quest(user.GetQuest(description.Quest)) {}

void AlbumEventData::OnAttach() {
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

void ScheduleEventData::OnAttach() {
  if (Schedule.IsChanged()) Reset();
  Schedule.Activate();
  _scheduleChanged = Schedule.OnChanged.Listen(On<&ScheduleEventData::OnScheduleChanged>(this));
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
  User.GetCounter(User.Metadata().Tournaments.Get(Description.Tournament).PointsCounter).SetAmount(0);
}

}  // namespace Zendrik::Shared
