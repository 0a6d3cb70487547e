#pragma once

#include "LocalServer/Rivals/Rivals.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"

// These functions describe the player and the opponent of an encounter, so that the clients can show them. They add
// items to the lists in `info`, so `info` must be empty before.
namespace LocalServer {

// Returns which kind of rival the player meets in their coming encounter. A player who has often won lately meets other
// kinds than one who has often lost. The kind says, for example, how powerful the rival is, and how often they attack.
const Zendrik::Shared::PvpOpponentDescription& ChooseOpponent(Zendrik::Shared::IUser& user, std::mt19937_64& luck);

// Writes the player's name, looks, power and equipment.
void DescribePlayer(Zendrik::Shared::IUser& user, Zendrik::Shared::PvpUserInfo& info);
// Writes name, looks, power and equipment of a rival who fights against the player.
void DescribeRival(const Rival& rival, const Zendrik::Shared::PvpOpponentDescription& kind,
                   Zendrik::Shared::IUser& player, Zendrik::Shared::PvpUserInfo& info);
// Writes the rival's health and damage. Both are the player's own values, but higher if the rival has more power than
// the player, and lower if the rival has less.
void ArmRival(const Rival& rival, Zendrik::Shared::IUser& player, Zendrik::Shared::CombatCharacterData& values);

}  // namespace LocalServer
