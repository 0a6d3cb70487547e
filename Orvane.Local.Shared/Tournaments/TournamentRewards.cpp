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

AwardResult ApplyTournamentReward::Award(IUser& user) const {
  const TournamentDescription& tournament = user.Metadata().Tournaments.Get(Tournament);
  ICounterData& firstUnpaid = user.GetCounter(TournamentDescription::GetMinIndexCounter(Tournament));
  for (const auto& [index, entry] : user.ReadOnly().Tournaments) {
    if (index < firstUnpaid.Amount() || entry.Description.Value() != &tournament) continue;

    const int place = std::min(entry.PlaceNumber.Value(), static_cast<int>(tournament.Placements.size()) - 1);
    if (place < 0) {
      throw Framework::ArgumentRangeError(
          fmt::format("The tournament '{}' has no reward for place {}", Tournament, entry.PlaceNumber.Value()));
    }
    const Nesting nesting(tournament);
    auto result = std::make_unique<Result>();
    result->Index = index;
    result->TournamentId = Tournament;
    result->PlaceIndex = place;
    result->InnerAward = tournament.Placements[static_cast<std::size_t>(place)]->Award(user);
    firstUnpaid.SetAmount(result->Index + 1);
    return result;
  }
  throw Framework::ArgumentError(fmt::format(" tournament not found: '{}'", Tournament));
}

void ApplyTournamentReward::DeclareFields(Fields<ApplyTournamentReward> fields) {
  fields("tournament", &ApplyTournamentReward::Tournament);
}

}  // namespace Zendrik::Shared
