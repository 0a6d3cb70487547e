/*
 * Works out whole numbers about opponents. Three of the amounts look up an opponent's id in the
 * configuration and return its index there, so they depend on nothing in the player's state. The
 * fourth reads a counter from the read-only raid data. Its two methods find the counter by the
 * same description, so what is observed is also what is read.
 */
#include "Orvane.Local.Shared/Opponents/OpponentAmounts.h"

#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Heists/HeistDescription.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Shared {

void OpponentIndexAmount::DeclareFields(Fields<OpponentIndexAmount> fields) {
  fields("index", &OpponentIndexAmount::Index);
}

std::int64_t PvpOpponentIndexAmount::GetLong(IUser& user) const {
  return user.Metadata().PvpOpponents.Get(Index).Index();
}

std::int64_t RaidOpponentIndexAmount::GetLong(IUser& user) const {
  return user.Metadata().RaidOpponents.Get(Index).Index();
}

std::int64_t HeistOpponentIndexAmount::GetLong(IUser& user) const {
  return user.Metadata().HeistOpponents.Get(Index).Index();
}

std::int64_t RaidUserCounterAmount::GetLong(IUser& user) const {
  const CounterDescription& description = user.Metadata().Counters.Get(Counter);
  const LongData* const counter = user.ReadOnly().Raid.Counters.TryGetValue(description);
  return counter ? counter->Value() : 0;
}

// Adds nothing if the raid has no such counter, the case in which GetLong returns 0. The check
// comes first, so CounterPlace is only asked for a counter that is there.
void RaidUserCounterAmount::CollectInfluences(IUser& user, Influences& influences) const {
  RaidData& raid = user.ReadOnly().Raid;
  const CounterDescription& counter = user.Metadata().Counters.Get(Counter);
  if (raid.Counters.ContainsKey(counter)) influences.push_back(&raid.CounterPlace(counter));
}

void RaidUserCounterAmount::DeclareFields(Fields<RaidUserCounterAmount> fields) {
  fields("counter", &RaidUserCounterAmount::Counter);
}

}  // namespace Zendrik::Shared
