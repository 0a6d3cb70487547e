#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Combats/CombatResult.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"
#include "Orvane.Local.Shared/Rewards/ApplyServerEventReward.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// The course of an encounter, in the order in which the configuration awards it.
namespace Zendrik::Shared {

// Schedules an encounter with a bot.
struct BotPvpReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string CombatId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<BotPvpReward> fields);
};

// In place of the dice: sets the steps so that the walk ends on a PvP tile. With none in reach it throws an
// InvalidOperationError and changes nothing.
struct RollDiceToPvpReward : Singleton<RollDiceToPvpReward, Reward> {
  using Result = CounterResult<RollDiceToPvpReward>;

  AwardResult Award(IUser& user) const override;
};

// Marks a tile as one on which players meet. Its result is that of a stand on the tile "pvp_combat".
struct StartPvpReward : Singleton<StartPvpReward, Reward> {
  AwardResult Award(IUser& user) const override;
};

// Settles the next encounter that the server has reported. Without the report it throws a KeyNotFoundError.
struct ApplyPvpCombatReward : Singleton<ApplyPvpCombatReward, ApplyServerEventReward> {
  struct Result : ApplyServerEventReward::Result {
    using ApplyServerEventReward::Result::Result;

    std::string_view PvpResultId;
    std::optional<Shared::CombatResult> CombatResult;  // none for a split
    Shared::AwardResult AwardResult;                   // of the airdrop
    PvpCombatResultData ResultData;                    // a copy: the server removes what has been applied

    void ForEachChild(FunctionRef<void(const IAwardResult&)> visit) const override { visit(*AwardResult); }
  };

  std::string_view GetCounterId() const override { return "pvp_applied_count"; }
  AwardResult Apply(IUser& user, std::int64_t index) const override;
};

// The player's state keeps the last ten outcomes.
struct TrackPvpResultReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  bool IsWin = false;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<TrackPvpResultReward> fields);
};

struct PvpEndedReward : Singleton<PvpEndedReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
