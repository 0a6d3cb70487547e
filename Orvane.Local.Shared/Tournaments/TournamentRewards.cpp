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

std::optional<std::int64_t> FindUnpaidEntry(IUser& user, const TournamentDescription& tournament) {
  const std::int64_t firstUnpaid = user.GetCounter(TournamentDescription::GetMinIndexCounter(tournament.Id())).Amount();
  std::optional<std::int64_t> lowest;
  for (const auto& [index, entry] : user.ReadOnly().Tournaments) {
    if (index >= firstUnpaid && entry.Description.Value() == &tournament && (!lowest || index < *lowest))
      lowest = index;
  }
  return lowest;
}

AwardResult ApplyTournamentReward::Award(IUser& user) const {
  const TournamentDescription& tournament = user.Metadata().Tournaments.Get(Tournament);
  const std::optional<std::int64_t> index = FindUnpaidEntry(user, tournament);
  if (!index) throw Framework::ArgumentError(fmt::format(" tournament not found: '{}'", Tournament));

  const int placeNumber = user.ReadOnly().Tournaments.TryGetEvent(*index)->PlaceNumber.Value();
  const int place = std::min(placeNumber, static_cast<int>(tournament.Placements.size()) - 1);
  if (place < 0) {
    throw Framework::ArgumentRangeError(
        fmt::format("The tournament '{}' has no reward for place {}", Tournament, placeNumber));
  }
  const Nesting nesting(tournament);
  auto result = std::make_unique<Result>();
  result->Index = *index;
  result->TournamentId = Tournament;
  result->PlaceIndex = place;
  result->InnerAward = tournament.Placements[static_cast<std::size_t>(place)]->Award(user);
  user.GetCounter(TournamentDescription::GetMinIndexCounter(Tournament)).SetAmount(*index + 1);
  return result;
}

void ApplyTournamentReward::DeclareFields(Fields<ApplyTournamentReward> fields) {
  fields("tournament", &ApplyTournamentReward::Tournament);
}

}  // namespace Zendrik::Shared
