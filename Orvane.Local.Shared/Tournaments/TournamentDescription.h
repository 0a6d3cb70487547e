#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

struct TournamentDescription : Description {
  using Description::Description;

  std::string EventId;  // the event whose screens show it
  std::string PointsCounter;
  std::string CompleteAction;
  std::vector<RewardPointer> Placements;  // from the first place on; the last one is also for all behind it

  // The id of the counter that holds the first of the server's entries which has not been paid out.
  static std::string GetMinIndexCounter(const std::string& tournamentId) { return "min_tournament_" + tournamentId; }

  static void DeclareFields(Fields<TournamentDescription> fields);
};

}  // namespace Zendrik::Shared
