#pragma once

#include <vector>

#include "Engine/Scopes/Service.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Game {

// Awards that are shown as one.
struct JoinedAwards : Shared::IAwardResult {
  std::vector<Shared::SharedAwardResult> Awards;

  void ForEachChild(Shared::FunctionRef<void(const IAwardResult&)> visit) const override {
    for (const Shared::SharedAwardResult& award : Awards) visit(*award);
  }
};

// The gift that is just being handed over, or null. What it brings about, such as the prize of a milestone that its
// medals reach, joins it.
struct GiftInHand : Engine::Service {
  JoinedAwards* Gift = nullptr;
};

}  // namespace Zendrik::Game
