#pragma once

// What raids and heists have in common: how their target is chosen, and how the victim can take revenge. Both are
// called attacks here.

#include "LocalServer/Feature.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Users/ServerEventsData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace LocalServer {

// The configuration's rules for attacks by made-up players: on whom, and how often.
using FakeAttackRules = Zendrik::Shared::DelayMessage;

// If the attacker has picked somebody in the game, `pickedId` is that person's id. Only friends can be picked, and
// those on whom the attacker can take revenge. For anybody else, the function returns nothing.
//
// If `pickedId` is 0, the function draws one of the other players or, if this player can't be attacked, a made-up
// player. Nobody is drawn twice in a row, so pass the attacker's last target as `lastTargetId`.
std::optional<std::int64_t> TryChooseTarget(UserRoom& room, const Player& attacker, std::int64_t pickedId,
                                            const Zendrik::Shared::Requirement& canBeAttacked,
                                            std::int64_t lastTargetId, std::mt19937_64& luck);

// A base is built in stages, and each stage adds a group of buildings. A BuildingGroup names a base, and the last stage
// that stands there.

// Returns the base of a player or made-up player, as attackers see it.
Zendrik::Shared::BuildingGroup BaseOf(UserRoom& room, std::int64_t id);
// The first base has the number 0.
Zendrik::Shared::BuildingGroup FirstStageOf(const Zendrik::Shared::Metadata& metadata, std::int64_t baseNumber);
// The attacker is shown this base. Returns the id of the made-up player to whom it belongs, who isn't the attacker's
// last target.
std::int64_t DrawOwnerOf(UserRoom& room, const Player& attacker, const Zendrik::Shared::BuildingGroup& base,
                         std::int64_t lastTargetId, std::mt19937_64& luck);
std::vector<const Zendrik::Shared::BuildingDescription*> BuildingsOf(const Zendrik::Shared::Metadata& metadata,
                                                                     const Zendrik::Shared::BuildingGroup& base);

// Returns the times at which made-up players have attacked a player: first at `first`, and then each time after the
// delay. Only the last two times are returned. If `first` is 12:00, the delay is two hours, and it is 17:00 now, these
// are 14:00 and 16:00. If `first` is 0, no attack was planned.
std::vector<std::int64_t> DueAttacks(std::int64_t first, std::int64_t now, std::int64_t delay);

// Lets the victim take revenge on the attacker for the next three days.
void AddRevenge(Player& victim, const Zendrik::Shared::UserInfoData& attacker, std::int64_t attackedAt,
                std::int64_t now);
// Also removes everybody whose three days for a revenge are over.
void RemoveRevenge(Player& player, std::int64_t id, std::int64_t now);

// The caller fills in the new report.
template <class TEvent>
TEvent& AddReport(Zendrik::Shared::ServerEventsData<TEvent>& reports) {
  const std::int64_t index = reports.ServerIndex.Value();
  TEvent& report = reports.Events.Add(index);
  reports.ServerIndex.SetValue(index + 1);
  return report;
}

}  // namespace LocalServer
