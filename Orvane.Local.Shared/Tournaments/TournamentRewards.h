#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// The lowest key among the server's entries for the tournament that have not been paid. Their order in the list differs
// between the server and a client.
std::optional<std::int64_t> FindUnpaidEntry(IUser& user, const TournamentDescription& tournament);

// Pays the player's place in that entry. Without one, or without a place in it, it throws an ArgumentError and changes
// nothing.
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
