#pragma once

#include <optional>
#include <string_view>

#include "Orvane.Local.Shared/Combats/CombatResult.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

struct PvpCombatResultData;
struct RandomData;

// The kind of the encounter that the player is heading for.
const PvpCombatDescription& CombatOf(IUser& user);

namespace PvpCombatProcessor {

inline constexpr std::string_view DealId = "pvp_deal_action";
inline constexpr std::string_view WinId = "pvp_win_action";
inline constexpr std::string_view LoseId = "pvp_lose_action";

struct Outcome {
  std::optional<CombatResult> Combat;  // none when both greeted
  AwardResult Award;                   // the airdrop
  std::string_view PvpResultId;
};

// The duel as the player sees it, by the seed of the record; none when both greeted. It awards nothing, and resets the
// health and the attack multipliers in the record.
std::optional<CombatResult> Fight(IUser& user, PvpCombatResultData& pvpData, RandomData& random);

// Settles an encounter for the player: two who greet split the airdrop, any others fight for it.
Outcome CalculateCombat(IUser& user, PvpCombatResultData& pvpData);

}  // namespace PvpCombatProcessor

}  // namespace Zendrik::Shared
