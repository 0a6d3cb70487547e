#pragma once

#include <cstdint>
#include <string_view>

#include "Orvane.Local.Shared/Rewards/ApplyServerEventReward.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Ends the player's own raid. Throws an InvalidOperationError if the server hasn't decided yet whether it succeeds.
struct ApplyRaidReward : Singleton<ApplyRaidReward, Reward> {
  struct Result : NestedAwardResult {
    Result(bool success, AwardResult inner) : NestedAwardResult(std::move(inner)), Success(success) {}

    bool Success;
  };

  AwardResult Award(IUser& user) const override;
};

// Makes the player suffer the next raid that the server has reported. A mine makes the raid fail, and is used up.
// Otherwise the raid damages a chest, unless the player hasn't finished any stage of a base yet.
struct ApplyRaidedReward : Singleton<ApplyRaidedReward, ApplyServerEventReward> {
  struct Result : ApplyServerEventReward::Result {
    Result(std::int64_t index, bool success) : ApplyServerEventReward::Result(index), Success(success) {}

    bool Success;  // whether the raider has succeeded; also false if no report names a chest
  };

  std::string_view GetCounterId() const override { return "raided_applied_count"; }
  AwardResult Apply(IUser& user, std::int64_t index) const override;
};

}  // namespace Zendrik::Shared
