#pragma once

#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"

namespace Zendrik::Game {

// A stash of any number of items, whatever looks the content has.
struct FilledStash : BaseRewardStash {
  using BaseRewardStash::SpriteLoader;
  using BaseRewardStash::Stash;

  Framework::Awaiter<> InitializeStashInternal(const Shared::IAwardResult&, IIconSettings) override {
    return Framework::ToAsync();
  }
};

}  // namespace Zendrik::Game
