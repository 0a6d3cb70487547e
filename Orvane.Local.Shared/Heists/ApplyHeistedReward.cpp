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
  // The server has written this report. The client may change it here, although it is in ReadOnly(), because the server
  // runs this function too, and makes the same changes.
  HeistedEventData* report = user.ReadOnly().HeistedEvents.TryGetEvent(index);
  if (!report) throw Framework::KeyNotFoundError(fmt::format("There is no report of the heist {}", index));

  for (HeistedCounterData& loss : report->HeistedCounters) {
    // The player may have spent some of it since. Then they lose what is left.
    ICounterData& counter = user.GetCounter(loss.CounterId.Value().value_or(""));
    const std::int64_t available = counter.Amount();
    if (available < loss.Amount.Value()) loss.Amount.SetValue(available);
    counter.SetAmount(available - loss.Amount.Value());
  }

  // The report refers to a kind of heist, so its copy in the result needs the list of all kinds.
  auto result = std::make_unique<Result>(index, user.Metadata().Heists.Enum());
  result->Heist.Set(*report);
  return result;
}

}  // namespace Zendrik::Shared
