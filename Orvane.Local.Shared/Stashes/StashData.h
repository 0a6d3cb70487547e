#pragma once

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Stashes/StashTypeDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// A place where the player's mine keeps supply until the player collects it. A stash has its own set of all counters,
// such as "supply", with amounts that are separate from the player's.
//
// A stash is an IUser too, so much of what works with a player also works with a stash. For example, a reward that
// is awarded to a stash adds its supply there.
struct StashData final : IUser {
  StashData(IUser& user, const StashTypeDescription& description);

  const StashTypeDescription& Description;

 private:
  ReferenceMapData<CounterDescription, ICounterData> _counters;
};

}  // namespace Zendrik::Shared
