#pragma once

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Met if the player meets another survivor on the tile where they stop next, in place of what the tile usually gives.
struct ReplaceTileToPvpRequirement final : Singleton<ReplaceTileToPvpRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// Met if the next roll should lead the player to an encounter with another survivor. While a fork or a boss is within
// reach of the dice, the encounter has to wait, and this isn't met.
struct PvpScheduledRequirement final : Singleton<PvpScheduledRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  // Tells observers to watch PvpData::IsPvpScheduled, but not the tiles.
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
