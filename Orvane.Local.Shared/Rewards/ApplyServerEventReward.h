#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// The base class of rewards that apply to the player what others have done to them: raids, heists and encounters. The
// server writes a report of each, and numbers the reports. A counter holds the number of the next report. Each award
// applies this report, and adds 1 to the counter.
struct ApplyServerEventReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::int64_t index) : Index(index) {}

    std::int64_t Index;  // the number of the report
  };

  AwardResult Award(IUser& user) const final;

  // Returns the id of the counter that holds the number of the next report from the server.
  virtual std::string_view GetCounterId() const = 0;
  // Applies one of the server's reports to the player: the one with this number. If there is no such report, nothing
  // changes, and the result says so.
  virtual AwardResult Apply(IUser& user, std::int64_t index) const = 0;
};

}  // namespace Zendrik::Shared
