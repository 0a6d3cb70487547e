/*
 * Evaluates an inner requirement with a stash in the user's place, so both the check and its
 * influences go by the stash's own counters.
 */
#include "Orvane.Local.Shared/Stashes/StashRequirement.h"

#include "Orvane.Local.Shared/Stashes/StashData.h"

namespace Zendrik::Shared {

RequirementResult StashRequirement::Check(IUser& user) const {
  return Requirement->Check(user.GetStash(StashId));
}

void StashRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  Requirement->CollectInfluences(user.GetStash(StashId), influences);
}

// A list in the configuration gives its values in this order.
void StashRequirement::DeclareFields(Fields<StashRequirement> fields) {
  fields("stash_id", &StashRequirement::StashId);
  fields("requirement", &StashRequirement::Requirement);
}

}  // namespace Zendrik::Shared
