#pragma once

// What raids and heists have in common: whom they hit, and what the victim is left with.

#include "LocalServer/Feature.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Users/ServerEventsData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace LocalServer {

// With the id 0 it is the server's choice: now and then a player who can be attacked, otherwise a rival, and never the
// one on the card. Any other has to be a friend, or somebody to be paid back. Writes the card; false for an id that is
// not allowed.
bool TryChooseTarget(UserRoom& room, Player& attacker, std::int64_t id,
                     const Zendrik::Shared::Requirement& canBeAttacked, std::mt19937_64& luck,
                     Zendrik::Shared::UserInfoData& card);

// The base of a player or a rival, and the highest of its groups that stands; the first where none does.
Zendrik::Shared::BuildingGroup BaseOf(UserRoom& room, std::int64_t id);
// That of the number, with its first group.
Zendrik::Shared::BuildingGroup BaseNumber(const Zendrik::Shared::Metadata& metadata, std::int64_t index);
// Writes a rival who lives there, so that they are found in the same place later.
void ChooseOwner(UserRoom& room, const Player& attacker, const Zendrik::Shared::BuildingGroup& base,
                 std::mt19937_64& luck, Zendrik::Shared::UserInfoData& card);
// Those up to that group.
std::vector<const Zendrik::Shared::BuildingDescription*> BuildingsOf(const Zendrik::Shared::Metadata& metadata,
                                                                     const Zendrik::Shared::BuildingGroup& base);

// The times of the rivals' attacks from the next one, which has come, until now: the last two after any time away. None
// while the next is 0.
std::vector<std::int64_t> DueAttacks(std::int64_t next, std::int64_t now, std::int64_t delay);

void AddRevenge(Player& victim, const Zendrik::Shared::UserInfoData& attacker, std::int64_t attacked, std::int64_t now);
// Also of all whose time is up.
void RemoveRevenge(Player& player, std::int64_t id, std::int64_t now);

// Written at the next number.
template <class TEvent>
TEvent& AddReport(Zendrik::Shared::ServerEventsData<TEvent>& reports) {
  const std::int64_t index = reports.ServerIndex.Value();
  TEvent& report = reports.Events.Add(index);
  reports.ServerIndex.SetValue(index + 1);
  return report;
}

}  // namespace LocalServer
