#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// The base class of amounts that say how much the player's upgrades add to a stat in total. StatMap is the id of the
// StatsMapDescription that says what each upgrade adds. The sum may have a fraction, which is cut off where a whole
// number is needed.
struct UpgradeStatAmount : Amount {
  std::string StatMap;
  std::string Stat;

  bool IsDouble(IUser&) const override { return false; }
  std::int64_t GetLong(IUser& user) const override;
  static void DeclareFields(Fields<UpgradeStatAmount> fields);

 protected:
  // Adds to `sum` how much one upgrade adds to the stat. `upgradeAction` is the id of the action by which the player
  // makes the upgrade.
  void AddUpgrade(double& sum, IUser& user, const StatsMapDescription& map, const std::string& upgradeAction) const;
};

// How much all buildings of the player add to a stat. In {"builder_stat": ["builder", "health"]}, "health" is the stat,
// and "builder" is the StatsMapDescription that says what each building adds.
struct BuilderStatAmount final : UpgradeStatAmount {
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// How much the player's equipment adds to a stat. In {"equipment_stat": ["equipment", "health"]}, "health" is the stat,
// and "equipment" is the StatsMapDescription that says what each piece adds.
struct EquipmentStatAmount final : UpgradeStatAmount {
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
