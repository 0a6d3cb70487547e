#pragma once

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Checks a requirement for one of the player's stashes, the places where the mine keeps its supply. With
// {"stash_requirement": ["afk_stash", {"amount": ["greater", "supply", 0]}]}, there must be some supply in the stash.
struct StashRequirement final : Requirement {
  std::string StashId;
  RequirementPointer Requirement;

  RequirementResult Check(IUser& user) const override;
  bool IsDrawn() const override { return Requirement->IsDrawn(); }
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<StashRequirement> fields);
};

}  // namespace Zendrik::Shared
