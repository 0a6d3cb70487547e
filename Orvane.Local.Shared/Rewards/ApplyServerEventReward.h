#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// The base class of rewards that apply to the player what others have done to them: raids, heists and encounters. The
// server numbers its reports of these. Each award applies the next report, whose number is in a counter.
struct ApplyServerEventReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::int64_t index) : Index(index) {}

    std::int64_t Index;  // the number of the report
  };

  AwardResult Award(IUser& user) const final;

  // This counter holds the number of the next report.
  virtual std::string_view GetCounterId() const = 0;
  // Applies the server's report with this number.
  virtual AwardResult Apply(IUser& user, std::int64_t index) const = 0;
};

}  // namespace Zendrik::Shared
