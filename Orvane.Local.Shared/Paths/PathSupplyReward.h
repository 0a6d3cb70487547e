#pragma once

#include "Orvane.Local.Shared/Counters/CounterRewards.h"

namespace Zendrik::Shared {

// Gives the player supplies, and counts them in the statistics of the current stage. What the player has no room for
// isn't counted.
struct PathSupplyReward final : CounterReward {
  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
