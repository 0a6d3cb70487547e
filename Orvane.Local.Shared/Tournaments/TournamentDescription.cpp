/*
 * Ties the names in the configuration to a tournament's fields.
 */
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"

namespace Zendrik::Shared {

void TournamentDescription::DeclareFields(Fields<TournamentDescription> fields) {
  fields("event_id", &TournamentDescription::EventId);
  fields("points_counter", &TournamentDescription::PointsCounter);
  fields("complete_action", &TournamentDescription::CompleteAction);
  // The order matters: ApplyTournamentReward uses the player's place as the index.
  fields("placements", &TournamentDescription::Placements);
}

}  // namespace Zendrik::Shared
