/*
 * Checks whether one event, or at least one of several, is open for a user. Both checks read the
 * stored flag through IsActive and don't work out the state from a schedule or timer. An empty
 * result means that the requirement is met; otherwise the result carries the closed events.
 */
#include "Orvane.Local.Shared/LiveEvents/EventRequirements.h"

#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

RequirementResult EventActiveRequirement::Check(IUser& user) const {
  EventData& event = user.GetEvent(Event);
  if (event.IsActive()) return {};
  return std::make_unique<CheckLeft>(event);
}

void EventActiveRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetEvent(Event));
}

void EventActiveRequirement::DeclareFields(Fields<EventActiveRequirement> fields) {
  fields("event", &EventActiveRequirement::Event);
}

// With an empty list the loop never runs, so the requirement isn't met and the result holds no
// events.
RequirementResult AnyEventActiveRequirement::Check(IUser& user) const {
  std::vector<EventData*> closed;
  for (const std::string& id : Events) {
    EventData& event = user.GetEvent(id);
    if (event.IsActive()) return {};  // met
    closed.push_back(&event);
  }
  return std::make_unique<CheckLeft>(std::move(closed));  // none is open
}

void AnyEventActiveRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  for (const std::string& id : Events) influences.push_back(&user.GetEvent(id));
}

void AnyEventActiveRequirement::DeclareFields(Fields<AnyEventActiveRequirement> fields) {
  fields("events", &AnyEventActiveRequirement::Events);
}

}  // namespace Zendrik::Shared
