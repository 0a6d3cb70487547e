#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Notes when the player finished the tutorial, and lets the server choose whom they raid and rob.
struct CompleteTutorialReward final : Singleton<CompleteTutorialReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
