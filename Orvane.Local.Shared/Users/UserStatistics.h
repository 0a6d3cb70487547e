/*
 * Lists the statistics that the server keeps about a player, each with the id by which
 * StatisticAmount finds it and with its upper limit.
 */
#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// A number that the server stores about each player. It begins at 0, and is at most MaxValue.
struct UserStatisticRules {
  std::int64_t MaxValue;
};
using UserStatisticDescription = StaticItem<struct UserStatistics, UserStatisticRules>;
// The numbers lie in ReadOnlyData, which is also sent without names, so that order and limits
// belong to its format. Moving an entry or changing its MaxValue can therefore break the exchange
// with a program that has the old list.
struct UserStatistics : Enum<UserStatisticDescription> {
  UserStatisticDescription CreatedTime{"created_time", *this, {MaxLong}};
  UserStatisticDescription LastConnected{"last_connection", *this, {MaxLong}};
  UserStatisticDescription LastSessionTime{"last_session_time", *this, {MaxLong}};
  UserStatisticDescription CombatCount{"combat_count", *this, {MaxInt}};
  UserStatisticDescription MaxRating{"max_rating", *this, {MaxInt}};
  // With a limit of 1, the number can only be 0 or 1, so it works as a flag.
  UserStatisticDescription IsFirstCustomizeCompleted{"is_first_customize_completed", *this, {1}};
  UserStatisticDescription InvitedFriendsCount{"invited_friends_count", *this, {MaxInt}};
  UserStatisticDescription MaxPayment{"max_payment", *this, {MaxInt}};
  UserStatisticDescription SessionSpentEnergy{"session_spent_energy", *this, {MaxLong}};
  UserStatisticDescription SessionSpentEnergyResetTs{"session_spent_energy_reset_ts", *this, {MaxLong}};
};

}  // namespace Zendrik::Shared
