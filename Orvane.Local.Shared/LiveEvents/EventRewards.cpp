/*
 * Carries out the rewards that act on a live event: one adds time to a boost's timer, the other
 * sets the active flag directly. Both report the event's description with the outcome.
 */
#include "Orvane.Local.Shared/LiveEvents/EventRewards.h"

#include <memory>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult MiniEventReward::Award(IUser& user) const {
  EventData& event = user.GetEvent(EventId);
  // The cast also succeeds for kinds derived from MiniEventData, such as base rush and mega heist.
  auto* const boost = dynamic_cast<MiniEventData*>(&event);
  if (!boost) return std::make_unique<Result>(event.Description, 0);  // other events have no timer
  boost->Timer.Add(Amount->GetLong(user));
  // This is the total, not the part added: 5 minutes left and 10 more give 900000, unless the
  // counter limits it.
  return std::make_unique<Result>(event.Description, boost->Timer.Amount());
}

void MiniEventReward::CollectInfluences(IUser& user, Influences& influences) const {
  Amount->CollectInfluences(user, influences);
}

void MiniEventReward::DeclareFields(Fields<MiniEventReward> fields) {
  fields("event", &MiniEventReward::EventId);
  fields("amount", &MiniEventReward::Amount);
}

AwardResult SetEventStateReward::Award(IUser& user) const {
  EventData& event = user.GetEvent(Event);
  // Validate isn't asked here, so the next Revalidate may change the state back.
  event.SetIsActive(State);
  return std::make_unique<Result>(event.Description, State);
}

void SetEventStateReward::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetEvent(Event));
}

void SetEventStateReward::DeclareFields(Fields<SetEventStateReward> fields) {
  fields("event", &SetEventStateReward::Event);
  fields("state", &SetEventStateReward::State, false);
}

}  // namespace Zendrik::Shared
