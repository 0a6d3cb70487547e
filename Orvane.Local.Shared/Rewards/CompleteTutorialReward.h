#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Ends the tutorial: stores the time in the counter "tutorial_end_ts". From now on, the server chooses whom the player
// raids and robs. In the tutorial, these may be especially easy opponents.
struct CompleteTutorialReward final : Singleton<CompleteTutorialReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
