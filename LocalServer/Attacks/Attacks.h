#pragma once

// What raids and heists have in common: how their target is chosen, and how the victim can take revenge. Both are
// called attacks here.

#include "LocalServer/Feature.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Users/ServerEventsData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace LocalServer {

// Chooses whom the attacker attacks next, and writes that person's id, name, avatar and power to the card. Before the
// call, the card holds the target of the last attack.
//
// The id is that of the person whom the player has picked as the target. This must be a friend, or somebody on whom the
// player can take revenge; otherwise the function returns false. If the player has picked nobody, the id is 0. Then the
// function draws one of all players, but not the last target. If that player can't be attacked, it takes a rival.
bool TryChooseTarget(UserRoom& room, Player& attacker, std::int64_t id,
                     const Zendrik::Shared::Requirement& canBeAttacked, std::mt19937_64& luck,
                     Zendrik::Shared::UserInfoData& card);

// Returns the base of a player or rival, with the highest group of buildings that they have built there.
Zendrik::Shared::BuildingGroup BaseOf(UserRoom& room, std::int64_t id);
// Returns the base with this number, counted from 0, with its first group of buildings.
Zendrik::Shared::BuildingGroup BaseNumber(const Zendrik::Shared::Metadata& metadata, std::int64_t index);
// Chooses a rival who lives in this base, and writes the rival's id, name, avatar and power to the card. If the
// attacker attacks the same rival again later, they find them in the same base.
void ChooseOwner(UserRoom& room, const Player& attacker, const Zendrik::Shared::BuildingGroup& base,
                 std::mt19937_64& luck, Zendrik::Shared::UserInfoData& card);
// A base is built in groups of buildings. Returns the buildings of all groups up to the one that `base` names.
std::vector<const Zendrik::Shared::BuildingDescription*> BuildingsOf(const Zendrik::Shared::Metadata& metadata,
                                                                     const Zendrik::Shared::BuildingGroup& base);

// Rivals attack a player again and again, each time after this delay. The next attack was planned for the time "next".
// Returns the times of all attacks that have happened until now, but only the last two if the player was away for long.
// Returns none if "next" is 0, because then no attack was planned yet.
std::vector<std::int64_t> DueAttacks(std::int64_t next, std::int64_t now, std::int64_t delay);

// Lets the victim take revenge on the attacker for the next three days.
void AddRevenge(Player& victim, const Zendrik::Shared::UserInfoData& attacker, std::int64_t attackedAt,
                std::int64_t now);
// From now on, the player can't take revenge on this attacker any more, nor on others whose three days are over.
void RemoveRevenge(Player& player, std::int64_t id, std::int64_t now);

// Adds an empty report of an attack to the victim's list, under the next number.
template <class TEvent>
TEvent& AddReport(Zendrik::Shared::ServerEventsData<TEvent>& reports) {
  const std::int64_t index = reports.ServerIndex.Value();
  TEvent& report = reports.Events.Add(index);
  reports.ServerIndex.SetValue(index + 1);
  return report;
}

}  // namespace LocalServer
