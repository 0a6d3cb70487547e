#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// A number that follows from the rest of a player's state: power, damage, health.
struct StatDescription : Description {
  using Description::Description;

  AmountPointer Formula;

  static void DeclareFields(Fields<StatDescription> fields);
};

struct StatModifier {
  std::string Id;
  AmountPointer Amount;

  static void DeclareFields(Fields<StatModifier> fields);
};

// What one upgrade adds, by the id of the stat.
struct StatsStorage {
  OrderedMap<std::string, StatModifier> Stats;

  static void DeclareFields(Fields<StatsStorage> fields);
};

// What upgrades add to stats, by the id of the upgrade's action.
struct StatsMapDescription : Description {
  using Description::Description;

  OrderedMap<std::string, StatsStorage> StatStorages;

  // Null when the upgrade adds nothing to the stat.
  const StatModifier* TryGetStat(const std::string& id, const std::string& statId) const;

  static void DeclareFields(Fields<StatsMapDescription> fields);
};

struct StatAmount final : WholeAmount {
  std::string Stat;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<StatAmount> fields);
};

}  // namespace Zendrik::Shared
