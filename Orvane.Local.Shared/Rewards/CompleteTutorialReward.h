#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// From now on, the server chooses whom the player raids and robs. During the tutorial, the configuration may choose
// especially easy opponents instead.
struct CompleteTutorialReward final : Singleton<CompleteTutorialReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
