#pragma once

#include "Orvane.Local.Shared/Counters/CounterRewards.h"

namespace Zendrik::Shared {

// Gives the player supplies, and adds them to the StageStatisticsData, which count what the player has done since the
// last boss. What the player has no room for isn't counted.
struct PathSupplyReward final : CounterReward {
  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
