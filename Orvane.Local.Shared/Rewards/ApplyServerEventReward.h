#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// The base of rewards that apply the next of the reports that the server has written for the player: raids, heists and
// fights. A counter tells which one is next, and goes up whether or not that report is there.
struct ApplyServerEventReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::int64_t index) : Index(index) {}

    std::int64_t Index;
  };

  AwardResult Award(IUser& user) const final;

  virtual std::string_view GetCounterId() const = 0;
  virtual AwardResult Apply(IUser& user, std::int64_t index) const = 0;
};

}  // namespace Zendrik::Shared
