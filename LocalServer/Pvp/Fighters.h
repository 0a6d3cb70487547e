#pragma once

#include "LocalServer/Rivals/Rivals.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"

// The two sides of an encounter, as the server describes them. The records that are written into are new.
namespace LocalServer {

// An opponent of the coming encounter that suits how often the player has won of late.
const Zendrik::Shared::PvpOpponentDescription& ChooseOpponent(Zendrik::Shared::IUser& user, std::mt19937_64& luck);

void DescribePlayer(Zendrik::Shared::IUser& user, Zendrik::Shared::PvpUserInfo& info);
void DescribeRival(const Rival& rival, const Zendrik::Shared::PvpOpponentDescription& kind,
                   Zendrik::Shared::IUser& player, Zendrik::Shared::PvpUserInfo& info);
// A rival has no values of their own to fight with: they are made from those of the player.
void ArmRival(const Rival& rival, Zendrik::Shared::IUser& player, Zendrik::Shared::CombatCharacterData& values);

}  // namespace LocalServer
