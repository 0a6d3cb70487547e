#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"

// Reads what the server has sent about the player's encounter with another survivor. The pointer to the enemy is only
// valid until the server sends something new.
namespace Zendrik::Game::PvpExtensions {

Shared::PvpStateData& ServerState(const Shared::IUser& user);
// Returns true while the player can choose between greeting and attacking.
bool AllowsDecision(const Shared::IUser& user);
// Returns true if an encounter has a result, and the player hasn't got its reward yet.
bool HasUnusedPvpResult(const Shared::IUser& user);
// Returns the player whom this player is meeting now. After an encounter, still returns that player until the reward
// has been collected.
const Shared::PvpUserInfo* GetEnemyPvpUserInfo(const Shared::IUser& user);

}  // namespace Zendrik::Game::PvpExtensions
