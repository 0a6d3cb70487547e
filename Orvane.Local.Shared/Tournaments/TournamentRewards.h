#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Pays the player's place in the first of the server's entries for the tournament that has not been paid. Without such
// an entry, or without a place in it, it throws an ArgumentError and changes nothing.
struct ApplyTournamentReward : Reward {
  struct Result : IAwardResult {
    std::int64_t Index = 0;  // of the entry
    std::string TournamentId;
    int PlaceIndex = 0;  // in the placements
    AwardResult InnerAward;
  };

  std::string Tournament;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ApplyTournamentReward> fields);
};

}  // namespace Zendrik::Shared
