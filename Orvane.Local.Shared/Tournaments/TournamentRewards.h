#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Returns the number of the first round of this tournament for which the player hasn't got their prize yet, or nothing
// if there is none. The round needn't be over.
//
// Client and server may list the rounds in different orders, so this looks for the lowest number.
std::optional<std::int64_t> FindUnpaidEntry(IUser& user, const TournamentDescription& tournament);

// Gives the player the prize for their place in a round of a tournament. This is the first round for which they haven't
// got it yet. Throws an ArgumentError and changes nothing if there is no such round, or if the player has no place in
// it.
struct ApplyTournamentReward : Reward {
  struct Result : IAwardResult {
    std::int64_t Index = 0;  // the number of the round
    std::string TournamentId;
    int PlaceIndex = 0;  // the position of the prize in the tournament's Placements
    AwardResult InnerAward;
  };

  std::string Tournament;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ApplyTournamentReward> fields);
};

}  // namespace Zendrik::Shared
