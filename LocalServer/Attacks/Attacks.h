#pragma once

// What raids and heists have in common: how their target is chosen, and how the victim can take revenge. Both are
// called attacks here.

#include "LocalServer/Feature.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Users/ServerEventsData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace LocalServer {

// Chooses whom the attacker attacks next, and writes their name and avatar to the card. Before the call, the card holds
// the last target, who is not chosen again. If the id is 0, this draws one of all players, or takes a rival if that
// player can't be attacked. Any other id must be that of a friend, or of somebody on whom the attacker can take
// revenge; otherwise this returns false.
bool TryChooseTarget(UserRoom& room, Player& attacker, std::int64_t id,
                     const Zendrik::Shared::Requirement& canBeAttacked, std::mt19937_64& luck,
                     Zendrik::Shared::UserInfoData& card);

// Returns the base of a player or rival, with the highest group of buildings that they have built there.
Zendrik::Shared::BuildingGroup BaseOf(UserRoom& room, std::int64_t id);
// Returns the base with this number, counted from 0, with its first group of buildings.
Zendrik::Shared::BuildingGroup BaseNumber(const Zendrik::Shared::Metadata& metadata, std::int64_t index);
// Chooses a rival who lives in this base, and writes them to the card. So the attacker finds them in the same base
// again.
void ChooseOwner(UserRoom& room, const Player& attacker, const Zendrik::Shared::BuildingGroup& base,
                 std::mt19937_64& luck, Zendrik::Shared::UserInfoData& card);
// Returns the buildings of the base up to its given group.
std::vector<const Zendrik::Shared::BuildingDescription*> BuildingsOf(const Zendrik::Shared::Metadata& metadata,
                                                                     const Zendrik::Shared::BuildingGroup& base);

// Returns when rivals have attacked a player since the last call: first at "next", and then after each delay. If the
// player was away for long, returns only the last two. Returns none if "next" is 0, because then nothing was planned
// yet.
std::vector<std::int64_t> DueAttacks(std::int64_t next, std::int64_t now, std::int64_t delay);

// Lets the victim take revenge on the attacker for the next three days.
void AddRevenge(Player& victim, const Zendrik::Shared::UserInfoData& attacker, std::int64_t attackedAt,
                std::int64_t now);
// Ends the player's revenge on this attacker, and on all others whose three days are over.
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
