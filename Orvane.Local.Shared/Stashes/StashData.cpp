#include "Orvane.Local.Shared/Stashes/StashData.h"

#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Stashes/StashTypeDescription.h"

namespace Zendrik::Shared {

// A stash keeps what the player's mine produces. Like the player, it is an IUser, so a reward can be awarded to it. It
// shares some parts of the player's state, such as the time, but has counters of its own.
StashData::StashData(IUser& user, const StashTypeDescription& description)
    : IUser(&user),
      Description(description),
      _counters(*this, "counters", user.Metadata().Counters.Enum(),
                [this](const CounterDescription& counter) { return ICounterData::CreateData(*this, counter); }) {
  _parts.Counters = &_counters;  // so GetCounter finds those of the stash, and not the player's
}

}  // namespace Zendrik::Shared
