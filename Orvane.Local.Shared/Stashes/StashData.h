#pragma once

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Stashes/StashTypeDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// A side pocket of counters, where offline mining gathers its supply. It stands in for the player, so any reward,
// requirement or amount can be run against it.
struct StashData final : IUser {
  StashData(IUser& user, const StashTypeDescription& description);

  const StashTypeDescription& Description;

 private:
  ReferenceMapData<CounterDescription, ICounterData> _counters;
};

}  // namespace Zendrik::Shared
