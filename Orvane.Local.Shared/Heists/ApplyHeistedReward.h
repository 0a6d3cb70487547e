#pragma once

#include <cstdint>
#include <string_view>

#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Rewards/ApplyServerEventReward.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Takes from the player what another player has stolen in a heist. The server writes a report of each heist. This
// reward deals with the oldest report that is still open, and throws a KeyNotFoundError if there is none. If the player
// has less now than was stolen, they lose all that they have, and the report is corrected.
struct ApplyHeistedReward : Singleton<ApplyHeistedReward, ApplyServerEventReward> {
  struct Result : ApplyServerEventReward::Result {
    Result(std::int64_t index, const Enum<HeistDescription>& heists)
        : ApplyServerEventReward::Result(index), Heist(heists) {}

    HeistedEventData Heist;  // a copy of the report, for the server will remove the original
  };

  std::string_view GetCounterId() const override { return "heisted_applied_count"; }
  AwardResult Apply(IUser& user, std::int64_t index) const override;
};

}  // namespace Zendrik::Shared
