#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"
#include "Orvane.Local.Shared/Tournaments/TournamentRewards.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Game {

TournamentEventModel::TournamentEventModel(Shared::TournamentEventData& event, CommandManagerModel& commands)
    : EventModel(event, commands),
      Tournament(event.User.Metadata().Tournaments.Get(event.Description.Tournament)),
      Points(event.User.GetCounter(Tournament.PointsCounter)) {}

std::int64_t TournamentEventModel::TournamentDataIndex() const {
  return Shared::FindUnpaidEntry(Event.User, Tournament).value_or(-1);
}

const Shared::TournamentData* TournamentEventModel::TournamentData() const {
  const std::int64_t index = TournamentDataIndex();
  return index < 0 ? nullptr : Event.User.ReadOnly().Tournaments.TryGetEvent(index);
}

void TournamentEventModel::Init() {
  const auto noteChange = [this] { _isChanged = true; };  // Update then raises TournamentDataChanged

  // A tournament has many rounds, each with a leaderboard of its own. When the player gets the prize for a round, this
  // counter changes, and the next leaderboard becomes theirs.
  Shared::ICounterData& firstUnpaidRound = Event.User.GetCounter(Tournament.GetMinIndexCounter(Tournament.Id()));
  _minIndexObserver.emplace(firstUnpaidRound, noteChange);

  // Also notice when the server adds a leaderboard, or changes one.
  _entriesObserver.emplace(Event.User.ReadOnly().Tournaments, noteChange);

  noteChange();  // so that everybody who listens hears of the present leaderboard, too
  EventModel::Init();
}

// The event isn't raised at once, because the server may send several changes together.
void TournamentEventModel::Update() {
  if (!_isChanged) return;
  _isChanged = false;
  TournamentDataChanged.Raise(*this);
}

}  // namespace Zendrik::Game
