#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterAmounts.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

void EventModelBase::Init() {
  _stateChanged = _event.OnStateChanged.Listen(Framework::On<&EventModelBase::OnRecordStateChanged>(this));
}

void EventModelBase::MarkSeen() {
  if (_event.Seen.Value() || !IsActive()) return;
  // The request carries no time, and the server may not have come to this round yet.
  const Shared::Metadata& metadata = _event.User.Metadata();
  metadata.Actions.Get("empty").Make(_event.User);
  _event.Seen.SetValue(true);
  _commands.Send<Shared::MarkSeenEventRequest>(metadata, _event.Description);
}

// A server whose clock skips a whole turn that begins in won time would know nothing of what lasts beyond it.
void MiniEventModel::Update() {
  const std::int64_t turnEnd = Event.Schedule.IsDuration() ? Event.Schedule.State().RangeState.NextTs : 0;
  if (std::exchange(_turnEnd, turnEnd) == turnEnd || turnEnd == 0 || !IsActive()) return;
  if (Event.GetRemainingTime() > Event.Schedule.GetRemainingTime())
    Event.User.Metadata().Actions.Get("empty").Make(Event.User);
}

std::optional<std::string> PveEventModel::TryGetCounterId(const Shared::Milestone* milestone) {
  const auto* const trigger =
      milestone ? dynamic_cast<const Shared::AmountTrigger*>(milestone->CompleteTrigger.get()) : nullptr;
  const auto* const amount =
      trigger ? dynamic_cast<const Shared::CounterAmount*>(trigger->AmountToCheck.get()) : nullptr;
  return amount ? std::optional(amount->Counter) : std::nullopt;
}

}  // namespace Zendrik::Game
