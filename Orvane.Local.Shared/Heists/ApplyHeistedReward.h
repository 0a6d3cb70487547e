#pragma once

#include <cstdint>
#include <string_view>

#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Rewards/ApplyServerEventReward.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Takes what the next heist on the player stole, as far as the player has it; the report is corrected to that. Without
// the report it throws a KeyNotFoundError.
struct ApplyHeistedReward : Singleton<ApplyHeistedReward, ApplyServerEventReward> {
  struct Result : ApplyServerEventReward::Result {
    Result(std::int64_t index, const Enum<HeistDescription>& heists)
        : ApplyServerEventReward::Result(index), Heist(heists) {}

    HeistedEventData Heist;  // a copy: the server removes what has been applied
  };

  std::string_view GetCounterId() const override { return "heisted_applied_count"; }
  AwardResult Apply(IUser& user, std::int64_t index) const override;
};

}  // namespace Zendrik::Shared
