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

// The steps of an encounter with another player, in the order in which they are awarded.
namespace Zendrik::Shared {

// Lets the player meet another player as soon as possible. The encounter is of the kind CombatId.
struct BotPvpReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string CombatId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<BotPvpReward> fields);
};

// Leads the player to an opponent: sets the number of steps to a tile where they can meet. This takes the place of a
// roll of the dice. If there is no such tile within reach, throws an InvalidOperationError and changes nothing.
struct RollDiceToPvpReward : Singleton<RollDiceToPvpReward, Reward> {
  using Result = CounterResult<RollDiceToPvpReward>;

  AwardResult Award(IUser& user) const override;
};

// Awarded when the player has stopped on the tile where they meet their opponent. They can only meet on tiles with this
// reward. The result says that the tile has turned into one of the kind "pvp_combat".
struct StartPvpReward : Singleton<StartPvpReward, Reward> {
  AwardResult Award(IUser& user) const override;
};

// This uses the server's next report of an encounter. Throws a KeyNotFoundError if there is none.
struct ApplyPvpCombatReward : Singleton<ApplyPvpCombatReward, ApplyServerEventReward> {
  struct Result : ApplyServerEventReward::Result {
    using ApplyServerEventReward::Result::Result;

    std::string_view PvpResultId;                      // how it has ended for the player, such as "pvp_win_action"
    std::optional<Shared::CombatResult> CombatResult;  // empty if both have greeted
    Shared::AwardResult AwardResult;                   // what the player got
    PvpCombatResultData ResultData;                    // a copy, because the server removes its report afterwards

    void ForEachChild(FunctionRef<void(const IAwardResult&)> visit) const override { visit(*AwardResult); }
  };

  std::string_view GetCounterId() const override { return "pvp_applied_count"; }
  AwardResult Apply(IUser& user, std::int64_t index) const override;
};

// The outcomes of the last ten encounters are kept, and decide which rivals the player meets.
struct TrackPvpResultReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  bool IsWin = false;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<TrackPvpResultReward> fields);
};

// Ends an encounter with another player, so that the next one can come.
struct PvpEndedReward : Singleton<PvpEndedReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
