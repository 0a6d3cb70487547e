#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// The server counts these amounts in the player's ReadOnlyData.
struct ServerAmount : WholeAmount {
  virtual LongData& Leaf(IUser& user) const = 0;

  std::int64_t GetLong(IUser& user) const override { return Leaf(user).Value(); }
  void CollectInfluences(IUser& user, Influences& influences) const override { influences.push_back(&Leaf(user)); }
};

// How often others have robbed the player.
struct HeistedAmount final : Singleton<HeistedAmount, ServerAmount> {
  LongData& Leaf(IUser& user) const override;
};

// How often others have raided the player.
struct RaidedAmount final : Singleton<RaidedAmount, ServerAmount> {
  LongData& Leaf(IUser& user) const override;
};

// How many encounters with other players the server has reported.
struct PvpCombatResultsAmount final : Singleton<PvpCombatResultsAmount, ServerAmount> {
  LongData& Leaf(IUser& user) const override;
};

// One of the numbers that the server stores about the player: {"statistic": "invited_friends_count"}.
struct StatisticAmount final : ServerAmount {
  std::string Statistic;  // its id

  LongData& Leaf(IUser& user) const override;
  static void DeclareFields(Fields<StatisticAmount> fields);
};

}  // namespace Zendrik::Shared
