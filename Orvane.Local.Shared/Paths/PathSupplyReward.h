#pragma once

#include "Orvane.Local.Shared/Counters/CounterRewards.h"

namespace Zendrik::Shared {

// Adds to a counter, and books what it really gained as supply collected on this stage.
struct PathSupplyReward final : CounterReward {
  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
