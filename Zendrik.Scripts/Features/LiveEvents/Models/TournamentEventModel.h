#pragma once

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"

namespace Zendrik::Shared {
struct TournamentData;
}

namespace Zendrik::Game {

// A tournament: the player earns points by raids and heists, and competes with the others in a leaderboard.
class TournamentEventModel : public EventModel<Shared::TournamentEventData> {
 public:
  TournamentEventModel(Shared::TournamentEventData& event, CommandManagerModel& commands);

  const Shared::TournamentDescription& Tournament;
  Shared::ICounterData& Points;

  // Returns the leaderboard in which the player is, as the server has sent it. Returns null if the player isn't in any
  // leaderboard, or has already got the prize for the last one. The server may replace the leaderboard at any time, so
  // don't keep the pointer across a co_await.
  const Shared::TournamentData* TournamentData() const;
  // Returns the key of the leaderboard in the player's state, or -1 if the player isn't in any leaderboard.
  std::int64_t TournamentDataIndex() const;

  // Raised when the result of TournamentData may have changed. If the server sends several changes at once, this is
  // only raised after the last one.
  Framework::Event<TournamentEventModel&> TournamentDataChanged;

  void Init() override;
  void Update() override;

 private:
  bool _isChanged = false;
  std::optional<Shared::SharedDataObserver> _minIndexObserver, _entriesObserver;
};

}  // namespace Zendrik::Game
