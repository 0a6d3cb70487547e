#pragma once

#include <cstdint>
#include <string_view>

#include "Orvane.Local.Shared/Rewards/ApplyServerEventReward.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Awards the player's own raid by the server's verdict. Without one it throws an InvalidOperationError.
struct ApplyRaidReward : Singleton<ApplyRaidReward, Reward> {
  struct Result : NestedAwardResult {
    Result(bool success, AwardResult inner) : NestedAwardResult(std::move(inner)), Success(success) {}

    bool Success;
  };

  AwardResult Award(IUser& user) const override;
};

// Applies the next raid on the player. A mine stops it; otherwise it damages a chest, if there are buildings to show
// that.
struct ApplyRaidedReward : Singleton<ApplyRaidedReward, ApplyServerEventReward> {
  struct Result : ApplyServerEventReward::Result {
    Result(std::int64_t index, bool success) : ApplyServerEventReward::Result(index), Success(success) {}

    bool Success;  // of the raider; false also when there is no such report
  };

  std::string_view GetCounterId() const override { return "raided_applied_count"; }
  AwardResult Apply(IUser& user, std::int64_t index) const override;
};

}  // namespace Zendrik::Shared
