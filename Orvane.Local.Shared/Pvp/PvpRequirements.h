#pragma once

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// The tile that the player lands on is to become a fight against another player.
struct ReplaceTileToPvpRequirement final : Singleton<ReplaceTileToPvpRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// Such a fight is due, and neither a fork nor a boss lies within reach of the next roll.
struct PvpScheduledRequirement final : Singleton<PvpScheduledRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  // The flag alone, not the tiles.
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
