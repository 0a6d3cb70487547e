#include "Orvane.Local.Shared/Pvp/IncreasePvpCounterReward.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// In each cycle of steps, the player meets another player once, after a step that is drawn when the cycle begins. The
// cycle is then closed: its other steps bring no further encounter.
AwardResult IncreasePvpCounterReward::Award(IUser& user) const {
  ICounterData& step = user.GetCounter("pvp_cycle_current_tile");
  ICounterData& cycleLength = user.GetCounter("pvp_cycle_length");
  ICounterData& stepOfEncounter = user.GetCounter("pvp_at_tile");
  PvpData& pvp = user.PvpData();
  // Reading a counter may change it: energy, for example, recovers. So client and server must both read `step` before
  // `mark`. In `step.Amount() >= mark.Amount()`, C++ could read either of them first.
  const auto hasReached = [&](ICounterData& mark) {
    const std::int64_t current = step.Amount();
    return current >= mark.Amount();
  };

  step.Add(1);
  const bool triggered = !pvp.IsPvpCycleClosed.Value() && !pvp.IsPvpScheduled.Value() && hasReached(stepOfEncounter);
  if (triggered) {
    pvp.IsPvpScheduled.SetValue(true);
    pvp.BotCombatId.SetValue(nullptr);  // an encounter of the usual kind
    pvp.IsPvpCycleClosed.SetValue(true);
  }

  // A new cycle begins after `cycleLength` steps, but not before the last cycle has had its encounter.
  if (hasReached(cycleLength) && pvp.IsPvpCycleClosed.Value()) {
    pvp.IsPvpCycleClosed.SetValue(false);
    step.Add(-cycleLength.Amount());
    stepOfEncounter.SetAmount(user.GetRandom("pvp_cycle").FromRange(std::int64_t{0}, cycleLength.Amount()));
  }
  return std::make_unique<Result>(triggered);
}

}  // namespace Zendrik::Shared
