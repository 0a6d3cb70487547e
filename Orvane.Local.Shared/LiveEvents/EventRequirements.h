/*
 * Declares requirements that depend on whether live events are open. They store only ids and look
 * up the user's events on each call, so one requirement can serve many users.
 */
#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Met while the event is open.
struct EventActiveRequirement : Requirement {
  // Refers to the user's own event record without owning it, so it mustn't be used after that
  // record is gone.
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(EventData& event) : Event(event) {}

    EventData& Event;
  };

  std::string Event;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<EventActiveRequirement> fields);
};

// Met while at least one of the events is open.
struct AnyEventActiveRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(std::vector<EventData*> events) : Events(std::move(events)) {}

    std::vector<EventData*> Events;  // all of them, for none is open
  };

  std::vector<std::string> Events;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<AnyEventActiveRequirement> fields);
};

}  // namespace Zendrik::Shared
