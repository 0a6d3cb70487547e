#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// A number that is worked out from the rest of the player's state: "power", "damage" or "health". Its formula adds up
// what the player wears and has built.
struct StatDescription : Description {
  using Description::Description;

  AmountPointer Formula;

  static void DeclareFields(Fields<StatDescription> fields);
};

// How much an upgrade adds to one stat.
struct StatModifier {
  std::string Id;
  AmountPointer Amount;

  static void DeclareFields(Fields<StatModifier> fields);
};

// How much one upgrade adds to each stat. The keys are the ids of the stats.
struct StatsStorage {
  OrderedMap<std::string, StatModifier> Stats;

  static void DeclareFields(Fields<StatsStorage> fields);
};

// How much each upgrade adds to the stats. The keys in StatStorages are the ids of the actions by which the player
// makes the upgrades. For example, the StatsMapDescription "equipment" has an entry for each upgrade of a piece of
// equipment.
struct StatsMapDescription : Description {
  using Description::Description;

  OrderedMap<std::string, StatsStorage> StatStorages;

  // Returns how much an upgrade adds to a stat, or null if it adds nothing. `id` is the id of the action by which the
  // player makes the upgrade.
  const StatModifier* TryGetStat(const std::string& id, const std::string& statId) const;

  static void DeclareFields(Fields<StatsMapDescription> fields);
};

// The player's value of a stat: {"stat": ["power"]}.
struct StatAmount final : WholeAmount {
  std::string Stat;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<StatAmount> fields);
};

}  // namespace Zendrik::Shared
