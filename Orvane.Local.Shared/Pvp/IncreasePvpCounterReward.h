#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Counts a tile of the PvP cycle. Each cycle but the first schedules one encounter, at a tile drawn when it opens.
struct IncreasePvpCounterReward : Framework::Singleton<IncreasePvpCounterReward, Reward> {
  struct Result : IAwardResult {
    explicit Result(bool isPvpTriggered) : IsPvpTriggered(isPvpTriggered) {}
    bool IsPvpTriggered;
  };

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
