#pragma once

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Another requirement, checked against one of the player's stashes.
struct StashRequirement final : Requirement {
  std::string StashId;
  RequirementPointer Requirement;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<StashRequirement> fields);
};

}  // namespace Zendrik::Shared
