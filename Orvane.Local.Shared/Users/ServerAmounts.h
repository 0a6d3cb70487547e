#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// A number that the server keeps for the player.
struct ServerAmount : WholeAmount {
  virtual LongData& Leaf(IUser& user) const = 0;

  std::int64_t GetLong(IUser& user) const override { return Leaf(user).Value(); }
  void CollectInfluences(IUser& user, Influences& influences) const override { influences.push_back(&Leaf(user)); }
};

// These three tell how many reports of their kind it has written.
struct HeistedAmount final : Singleton<HeistedAmount, ServerAmount> {
  LongData& Leaf(IUser& user) const override;
};

struct RaidedAmount final : Singleton<RaidedAmount, ServerAmount> {
  LongData& Leaf(IUser& user) const override;
};

struct PvpCombatResultsAmount final : Singleton<PvpCombatResultsAmount, ServerAmount> {
  LongData& Leaf(IUser& user) const override;
};

struct StatisticAmount final : ServerAmount {
  std::string Statistic;  // the file holds its id, not its index

  LongData& Leaf(IUser& user) const override;
  static void DeclareFields(Fields<StatisticAmount> fields);
};

}  // namespace Zendrik::Shared
