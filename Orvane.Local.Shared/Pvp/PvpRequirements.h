#pragma once

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Met if an encounter with another player replaces what the tile gives where this player stops next.
struct ReplaceTileToPvpRequirement final : Singleton<ReplaceTileToPvpRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// Met if the next roll should lead the player to an encounter with another player. While a fork or a boss is within
// reach of the dice, the encounter has to wait, and this isn't met.
struct PvpScheduledRequirement final : Singleton<PvpScheduledRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  // An observer of this requirement checks it again when IsPvpScheduled changes, but not when the player moves.
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
