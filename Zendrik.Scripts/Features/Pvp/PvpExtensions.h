#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"

// What the server has written of the player's encounter. All of it lasts until the next push.
namespace Zendrik::Game::PvpExtensions {

Shared::PvpStateData& ServerState(const Shared::IUser& user);
bool AllowsDecision(const Shared::IUser& user);
// It is settled, and not yet paid.
bool HasUnusedPvpResult(const Shared::IUser& user);
// Of that result, else of the encounter under way; null while there is nobody.
const Shared::PvpUserInfo* GetEnemyPvpUserInfo(const Shared::IUser& user);

}  // namespace Zendrik::Game::PvpExtensions
