#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Notes when the tutorial ended, and ends its prepared raids and heists.
struct CompleteTutorialReward final : Singleton<CompleteTutorialReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
