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

// Called when the player has opened the event's window.
void EventModelBase::MarkSeen() {
  if (_event.Seen.Value() || !IsActive()) return;

  // The server only notices that an event has begun when the player makes an action. It then counts the event as new,
  // even if the event was marked as seen before. So first make an action that does nothing.
  const Shared::Metadata& metadata = _event.User.Metadata();
  metadata.Actions.Get("empty").Make(_event.User);
  _event.Seen.SetValue(true);
  _commands.Send<Shared::MarkSeenEventRequest>(metadata, _event.Description);
}

std::optional<std::string> PveEventModel::TryGetCounterId(const Shared::Milestone* milestone) {
  if (!milestone) return std::nullopt;
  const auto* const trigger = dynamic_cast<const Shared::AmountTrigger*>(milestone->CompleteTrigger.get());
  if (!trigger) return std::nullopt;
  const auto* const amount = dynamic_cast<const Shared::CounterAmount*>(trigger->AmountToCheck.get());
  if (!amount) return std::nullopt;
  return amount->Counter;  // for example, that of the items which the player has to find
}

}  // namespace Zendrik::Game
