#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// This only decides how the heist goes. The player gets the loot later, by the action that HeistDescription names.
struct HeistReward : Reward {
  struct Result : IAwardResult {
    Result(const HeistDescription& description, std::int64_t clicks, bool devastated)
        : Description(description), Clicks(clicks), Devastated(devastated) {}
    const HeistDescription& Description;
    std::int64_t Clicks;
    bool Devastated;
  };

  std::string HeistId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<HeistReward> fields);
};

}  // namespace Zendrik::Shared
