#include "Orvane.Local.Shared/Tournaments/TournamentRequirements.h"

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Shared {

RequirementResult AnyTournamentActiveRequirement::Check(IUser& user) const {
  for (const auto& [index, round] : user.ReadOnly().Tournaments) {
    if (!round.IsFinished.Value()) return {};
  }
  return CheckLeft::Instance();
}

// A tournament comes again and again, in rounds. This is met if any round in which the player has taken part is over.
RequirementResult TournamentFinishedRequirement::Check(IUser& user) const {
  const TournamentDescription& tournament = user.Metadata().Tournaments.Get(Tournament);
  for (const auto& [index, round] : user.ReadOnly().Tournaments) {
    const bool isOfTournament = round.Description.Value() == &tournament;
    if (isOfTournament && round.IsFinished.Value()) return {};
  }
  return std::make_unique<CheckLeft>(tournament);  // says why it isn't met
}

void TournamentFinishedRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.ReadOnly().Tournaments);
}

void TournamentFinishedRequirement::DeclareFields(Fields<TournamentFinishedRequirement> fields) {
  fields("tournament", &TournamentFinishedRequirement::Tournament);
}

}  // namespace Zendrik::Shared
