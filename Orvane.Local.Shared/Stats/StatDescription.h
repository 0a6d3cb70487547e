#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// A number that is worked out from others, such as the player's "power".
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

struct StatsStorage {
  OrderedMap<std::string, StatModifier> Stats;

  static void DeclareFields(Fields<StatsStorage> fields);
};

// The keys in StatStorages are the ids of the actions by which the player makes upgrades. For example, the
// StatsMapDescription "equipment" has an entry for each upgrade of a piece of equipment.
struct StatsMapDescription : Description {
  using Description::Description;

  OrderedMap<std::string, StatsStorage> StatStorages;

  // Returns null if an upgrade adds nothing to the stat. `id` is the id of the action by which the player makes it.
  const StatModifier* TryGetStat(const std::string& id, const std::string& statId) const;

  static void DeclareFields(Fields<StatsMapDescription> fields);
};

// {"stat": ["power"]} is the player's power.
struct StatAmount final : WholeAmount {
  std::string Stat;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<StatAmount> fields);
};

}  // namespace Zendrik::Shared
