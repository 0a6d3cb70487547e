#include "Orvane.Local.Shared/Tournaments/TournamentRewards.h"

#include <fmt/format.h>

#include <algorithm>
#include <memory>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Shared {

// Returns the number of the first round for which the player hasn't got the prize yet. Client and server may list the
// rounds in different orders, so this looks for the lowest number.
std::optional<std::int64_t> FindUnpaidEntry(IUser& user, const TournamentDescription& tournament) {
  const std::int64_t firstUnpaid = user.GetCounter(TournamentDescription::GetMinIndexCounter(tournament.Id())).Amount();
  std::optional<std::int64_t> lowest;
  for (const auto& [index, round] : user.ReadOnly().Tournaments) {
    const bool isUnpaid = round.Description.Value() == &tournament && index >= firstUnpaid;
    if (isUnpaid && (!lowest || index < *lowest)) lowest = index;
  }
  return lowest;
}

// If the player has missed several prizes, this is the one for the earliest round.
AwardResult ApplyTournamentReward::Award(IUser& user) const {
  const TournamentDescription& tournament = user.Metadata().Tournaments.Get(Tournament);
  const std::optional<std::int64_t> index = FindUnpaidEntry(user, tournament);
  if (!index) throw Framework::ArgumentError(fmt::format(" tournament not found: '{}'", Tournament));

  // The first place has the number 0. Everybody behind the last place with a prize gets the same as that place.
  const int placeNumber = user.ReadOnly().Tournaments.TryGetEvent(*index)->PlaceNumber.Value();
  const int lastPrizeIndex = static_cast<int>(tournament.Placements.size()) - 1;
  const int prizeIndex = std::min(placeNumber, lastPrizeIndex);
  if (prizeIndex < 0) {
    throw Framework::ArgumentRangeError(
        fmt::format("The tournament '{}' has no reward for place {}", Tournament, placeNumber));
  }

  const Nesting nesting(tournament);  // throws an error if the prizes award the tournament again, and so on in a circle
  auto result = std::make_unique<Result>();
  result->Index = *index;
  result->TournamentId = Tournament;
  result->PlaceIndex = prizeIndex;
  result->InnerAward = tournament.Placements[static_cast<std::size_t>(prizeIndex)]->Award(user);
  user.GetCounter(TournamentDescription::GetMinIndexCounter(Tournament)).SetAmount(*index + 1);  // this one is paid
  return result;
}

void ApplyTournamentReward::DeclareFields(Fields<ApplyTournamentReward> fields) {
  fields("tournament", &ApplyTournamentReward::Tournament);
}

}  // namespace Zendrik::Shared
