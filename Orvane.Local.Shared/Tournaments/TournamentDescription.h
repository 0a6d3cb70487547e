#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Players collect points in raids and heists. At the end of a round, each of them gets a prize for their place.
struct TournamentDescription : Description {
  using Description::Description;

  std::string EventId;         // the event that says when the rounds are, and shows the tournament
  std::string PointsCounter;   // the counter with the player's points
  std::string CompleteAction;  // the action that gives the player the prize at the end of a round
  // For the first place, the second place and so on. Everybody behind the last of these places gets the last prize.
  std::vector<RewardPointer> Placements;

  // This counter holds the number of the player's first round whose prize is still due. The server numbers the rounds.
  static std::string GetMinIndexCounter(const std::string& tournamentId) { return "min_tournament_" + tournamentId; }

  static void DeclareFields(Fields<TournamentDescription> fields);
};

}  // namespace Zendrik::Shared
