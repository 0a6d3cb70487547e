#pragma once

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"

namespace Zendrik::Shared {
struct TournamentData;
}

namespace Zendrik::Game {

class TournamentEventModel : public EventModel<Shared::TournamentEventData> {
 public:
  TournamentEventModel(Shared::TournamentEventData& event, CommandManagerModel& commands);

  const Shared::TournamentDescription& Tournament;
  Shared::ICounterData& Points;

  // The server's entry that has not been paid yet, or null. A push may remove it: don't keep it over a wait.
  const Shared::TournamentData* TournamentData() const;
  // Its key; -1 without one.
  std::int64_t TournamentDataIndex() const;

  // At the tick after any number of changes, when a push is whole.
  Framework::Event<TournamentEventModel&> TournamentDataChanged;

  void Init() override;
  void Update() override;

 private:
  bool _isChanged = false;
  std::optional<Shared::SharedDataObserver> _minIndexObserver, _entriesObserver;
};

}  // namespace Zendrik::Game
