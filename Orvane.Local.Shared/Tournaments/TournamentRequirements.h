#pragma once

#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// One of the server's entries is not finished. It has no influences.
struct AnyTournamentActiveRequirement : Singleton<AnyTournamentActiveRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

// One of the server's entries for the tournament is finished.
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
