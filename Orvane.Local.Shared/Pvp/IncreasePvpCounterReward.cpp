#include "Orvane.Local.Shared/Pvp/IncreasePvpCounterReward.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult IncreasePvpCounterReward::Award(IUser& user) const {
  ICounterData& current = user.GetCounter("pvp_cycle_current_tile");
  ICounterData& length = user.GetCounter("pvp_cycle_length");
  ICounterData& at = user.GetCounter("pvp_at_tile");
  PvpData& pvp = user.PvpData();
  const auto hasReached = [&](ICounterData& mark) {
    const std::int64_t tile = current.Amount();
    return tile >= mark.Amount();
  };

  current.Add(1);
  const bool triggered = !pvp.IsPvpCycleClosed.Value() && !pvp.IsPvpScheduled.Value() && hasReached(at);
  if (triggered) {
    pvp.IsPvpScheduled.SetValue(true);
    pvp.BotCombatId.SetValue(nullptr);
    pvp.IsPvpCycleClosed.SetValue(true);
  }
  if (hasReached(length) && pvp.IsPvpCycleClosed.Value()) {
    pvp.IsPvpCycleClosed.SetValue(false);
    current.Add(-length.Amount());
    at.SetAmount(user.GetRandom("pvp_cycle").FromRange(std::int64_t{0}, length.Amount()));
  }
  return std::make_unique<Result>(triggered);
}

}  // namespace Zendrik::Shared
