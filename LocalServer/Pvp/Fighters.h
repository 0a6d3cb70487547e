#pragma once

#include "LocalServer/Rivals/Rivals.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"

// These functions describe the player and the opponent of an encounter, so that the clients can show them. They add
// items to the lists in `info`, so `info` must be empty before.
namespace LocalServer {

// Returns which kind of rival the player meets next: how powerful the rival is, for example, and how often they attack.
// This depends on how often the player has won lately.
const Zendrik::Shared::PvpOpponentDescription& ChooseOpponent(Zendrik::Shared::IUser& user, std::mt19937_64& luck);

void DescribePlayer(Zendrik::Shared::IUser& user, Zendrik::Shared::PvpUserInfo& info);
void DescribeRival(const Rival& rival, const Zendrik::Shared::PvpOpponentDescription& kind,
                   Zendrik::Shared::IUser& player, Zendrik::Shared::PvpUserInfo& info);
// Writes the rival's health and damage. Both are the player's own values, raised or lowered by the difference in power.
void ArmRival(const Rival& rival, Zendrik::Shared::IUser& player, Zendrik::Shared::CombatCharacterData& values);

}  // namespace LocalServer
