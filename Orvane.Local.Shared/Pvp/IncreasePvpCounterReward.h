#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Counts a step on the board, for encounters with other players. These come once in a cycle of 60 steps. When the cycle
// begins, the step after which the encounter comes is drawn at random. There is no encounter in the first cycle.
struct IncreasePvpCounterReward : Framework::Singleton<IncreasePvpCounterReward, Reward> {
  struct Result : IAwardResult {
    explicit Result(bool isPvpTriggered) : IsPvpTriggered(isPvpTriggered) {}
    bool IsPvpTriggered;  // an encounter is due from now on
  };

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
