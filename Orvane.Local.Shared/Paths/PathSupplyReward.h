#pragma once

#include "Orvane.Local.Shared/Counters/CounterRewards.h"

namespace Zendrik::Shared {

// StageStatisticsData counts these supplies, except those for which the player has no room.
struct PathSupplyReward final : CounterReward {
  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
