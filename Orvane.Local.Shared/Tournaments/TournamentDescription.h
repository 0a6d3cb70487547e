#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// A tournament. Players collect points in raids and heists. At the end of a round, each of them gets a prize for their
// place.
struct TournamentDescription : Description {
  using Description::Description;

  std::string EventId;         // the event that says when the rounds are, and shows the tournament
  std::string PointsCounter;   // the counter with the player's points
  std::string CompleteAction;  // the action that gives the player the prize at the end of a round
  // The prizes for the first place, the second place and so on. Everybody behind the last of these places gets the last
  // prize, too.
  std::vector<RewardPointer> Placements;

  // Returns the id of a counter that says which prizes the player has got. The server numbers the rounds in which the
  // player takes part, and the counter holds the number of the first round whose prize is still due.
  static std::string GetMinIndexCounter(const std::string& tournamentId) { return "min_tournament_" + tournamentId; }

  static void DeclareFields(Fields<TournamentDescription> fields);
};

}  // namespace Zendrik::Shared
