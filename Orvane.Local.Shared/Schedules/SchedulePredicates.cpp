/*
 * Decides which of the player's schedules a configured filter picks. The leaf predicates look
 * either at the events that use a schedule or at the type of its present or next range. The
 * composite ones join the answers of their children, so filters can nest into a tree. Suite
 * answers for the present moment. ProbabilitySuite walks the same tree, but there the range
 * predicates answer true, since ranges change with time.
 */
#include "Orvane.Local.Shared/Schedules/SchedulePredicates.h"

#include <algorithm>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Orvane.Local.Shared/Schedules/ScheduleData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

namespace {

template <class Kind>
bool IsScheduleOfEvent(IUser& user, const ScheduleDescription& schedule) {
  return std::ranges::any_of(user.Metadata().Events, [&](const EventDescription& event) {
    // The class must match exactly, so an event of a class derived from Kind doesn't count. The
    // cast below relies on this check, so the check has to come first.
    const bool isOfKind = typeid(event) == typeid(Kind);
    return isOfKind && static_cast<const Kind&>(event).Schedule == schedule.Id();
  });
}

}  // namespace

// Predicates choose some of the game's schedules, for example to tell when the next of them begins. The compiled
// configuration stores the position in this list, so a new kind goes to the end.
void SchedulePredicate::DeclareVariants(Variants<SchedulePredicatePointer> variants) {
  variants.Add<PveSchedulesPredicate>("pve");
  variants.Add<TournamentSchedulesPredicate>("tournament");
  variants.Add<StateSchedulesPredicate>("state");
  variants.Add<NextStateSchedulesPredicate>("next_state");
  variants.Add<AndPredicate>("and");
  variants.Add<OrPredicate>("or");
}

bool PveSchedulesPredicate::Suite(IUser& user, const ScheduleStateData& element) const {
  return IsScheduleOfEvent<PveEventDescription>(user, element.Description);
}

bool TournamentSchedulesPredicate::Suite(IUser& user, const ScheduleStateData& element) const {
  return IsScheduleOfEvent<TournamentEventDescription>(user, element.Description);
}

void RangeTypesPredicate::DeclareFields(Fields<RangeTypesPredicate> fields) {
  fields("types", &RangeTypesPredicate::RangeTypes);
}

bool StateSchedulesPredicate::Suite(IUser&, const ScheduleStateData& element) const {
  return std::ranges::count(RangeTypes, element.Value().RangeState.Type) > 0;
}

bool NextStateSchedulesPredicate::Suite(IUser& user, const ScheduleStateData& element) const {
  // A range excludes its own end, so the state at NextTs is already the following range. If two
  // active hours begin at 0 and a gap follows, NextTs is 7200000, and Calculate returns the gap.
  const ScheduleState next = element.Description.Calculate(user, element.Value().RangeState.NextTs);
  return std::ranges::count(RangeTypes, next.RangeState.Type) > 0;
}

void CompositePredicate::DeclareFields(Fields<CompositePredicate> fields) {
  fields("filters", &CompositePredicate::Predicates);
}

bool AndPredicate::Suite(IUser& user, const ScheduleStateData& element) const {
  // With an empty list of filters, this is true for every schedule.
  return std::ranges::all_of(Predicates, [&](const auto& child) { return child->Suite(user, element); });
}

bool AndPredicate::ProbabilitySuite(IUser& user, const ScheduleStateData& element) const {
  // This must ask for ProbabilitySuite, not Suite. With the filters "pve" and "state" for Active,
  // a hunt in its gap fails Suite now, but still has to be watched.
  return std::ranges::all_of(Predicates, [&](const auto& child) { return child->ProbabilitySuite(user, element); });
}

bool OrPredicate::Suite(IUser& user, const ScheduleStateData& element) const {
  // With an empty list of filters, this chooses nothing, unlike AndPredicate.
  return std::ranges::any_of(Predicates, [&](const auto& child) { return child->Suite(user, element); });
}

bool OrPredicate::ProbabilitySuite(IUser& user, const ScheduleStateData& element) const {
  return std::ranges::any_of(Predicates, [&](const auto& child) { return child->ProbabilitySuite(user, element); });
}

}  // namespace Zendrik::Shared
