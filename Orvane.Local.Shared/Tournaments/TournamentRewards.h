#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Returns the number of the first round for which the player hasn't got their prize yet. It needn't be over.
std::optional<std::int64_t> FindUnpaidEntry(IUser& user, const TournamentDescription& tournament);

// Gives the player the prize of the first round for which they haven't got it yet. Throws an ArgumentError and changes
// nothing if there is no such round, or if the player has no place in it.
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
