#pragma once

#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Met while the player takes part in a round of any tournament that isn't over. Observers don't notice changes.
struct AnyTournamentActiveRequirement : Singleton<AnyTournamentActiveRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

// Met if the player has taken part in a round of this tournament that is over.
struct TournamentFinishedRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const TournamentDescription& tournament) : Tournament(tournament) {}

    const TournamentDescription& Tournament;
  };

  std::string Tournament;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<TournamentFinishedRequirement> fields);
};

}  // namespace Zendrik::Shared
