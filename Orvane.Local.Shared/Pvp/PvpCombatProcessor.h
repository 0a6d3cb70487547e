#pragma once

#include <optional>
#include <string_view>

#include "Orvane.Local.Shared/Combats/CombatResult.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

struct PvpCombatResultData;
struct RandomData;

// Returns the kind of encounter that the player will have next.
const PvpCombatDescription& CombatOf(IUser& user);

namespace PvpCombatProcessor {

// How an encounter can end for the player.
inline constexpr std::string_view DealId = "pvp_deal_action";
inline constexpr std::string_view WinId = "pvp_win_action";
inline constexpr std::string_view LoseId = "pvp_lose_action";

struct Outcome {
  std::optional<CombatResult> Combat;  // empty if both have greeted
  AwardResult Award;                   // what the player gets
  std::string_view PvpResultId;        // DealId, WinId or LoseId
};

// Returns nothing if both have greeted, because then they don't fight. CalculateCombat gives the prize.
//
// Before the fight, this gives both sides in `pvpData` their full health, and an attack multiplier of 1.
std::optional<CombatResult> Fight(IUser& user, PvpCombatResultData& pvpData, RandomData& random);

// Two who greet each other share an airdrop. Otherwise they fight, and the winner gets it.
Outcome CalculateCombat(IUser& user, PvpCombatResultData& pvpData);

}  // namespace PvpCombatProcessor

}  // namespace Zendrik::Shared
