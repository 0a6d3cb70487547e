#pragma once

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// The server has judged the player's raid.
struct HasRaidResultRequirement final : Singleton<HasRaidResultRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
