#include "Orvane.Local.Shared/Heists/ApplyHeistedReward.h"

#include <fmt/format.h>

#include <cstdint>
#include <memory>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Shared {

// Takes from the player what somebody else has stolen in a heist.
AwardResult ApplyHeistedReward::Apply(IUser& user, std::int64_t index) const {
  HeistedEventData* report = user.ReadOnly().HeistedEvents.TryGetEvent(index);
  if (!report) throw Framework::KeyNotFoundError(fmt::format("There is no report of the heist {}", index));

  for (HeistedCounterData& loss : report->HeistedCounters) {
    // The player may have spent some of the loot. Then they lose what is left, and the report is corrected.
    ICounterData& counter = user.GetCounter(loss.CounterId.Value().value_or(""));
    const std::int64_t available = counter.Amount();
    if (available < loss.Amount.Value()) loss.Amount.SetValue(available);
    counter.SetAmount(available - loss.Amount.Value());
  }

  auto result = std::make_unique<Result>(index, user.Metadata().Heists.Enum());
  result->Heist.Set(*report);
  return result;
}

}  // namespace Zendrik::Shared
