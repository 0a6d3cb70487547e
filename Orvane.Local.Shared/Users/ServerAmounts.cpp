/*
 * Picks the number in the player's ReadOnlyData that each amount stands for. ServerAmount reads
 * the value from this leaf and also reports the leaf as the amount's influence.
 */
#include "Orvane.Local.Shared/Users/ServerAmounts.h"

#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Shared {

LongData& HeistedAmount::Leaf(IUser& user) const {
  // Takes the next report's number instead of counting Events, from which the server may remove
  // reports.
  return user.ReadOnly().HeistedEvents.ServerIndex;
}

LongData& RaidedAmount::Leaf(IUser& user) const {
  return user.ReadOnly().RaidedEvents.ServerIndex;
}

LongData& PvpCombatResultsAmount::Leaf(IUser& user) const {
  return user.ReadOnly().PvpCombatResults.ServerIndex;
}

LongData& StatisticAmount::Leaf(IUser& user) const {
  // Statistic is an id such as "max_rating", which the Enum turns into the description that serves
  // as key.
  return user.ReadOnly().Statistics[UserStatisticDescription::Enum()[Statistic]];
}

void StatisticAmount::DeclareFields(Fields<StatisticAmount> fields) {
  fields("statistic", &StatisticAmount::Statistic);
}

}  // namespace Zendrik::Shared
