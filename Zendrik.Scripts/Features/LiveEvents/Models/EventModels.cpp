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

std::optional<std::string> PveEventModel::TryGetCounterId(const Shared::Milestone* milestone) {
  const auto* const trigger =
      milestone ? dynamic_cast<const Shared::AmountTrigger*>(milestone->CompleteTrigger.get()) : nullptr;
  const auto* const amount =
      trigger ? dynamic_cast<const Shared::CounterAmount*>(trigger->AmountToCheck.get()) : nullptr;
  return amount ? std::optional(amount->Counter) : std::nullopt;
}

}  // namespace Zendrik::Game
