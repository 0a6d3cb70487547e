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
  // Adds to `sum` what the upgrade with this action gives.
  void AddUpgrade(double& sum, IUser& user, const StatsMapDescription& map, const std::string& upgradeAction) const;
};

// What the buildings of all bases add to a stat: {"builder_stat": ["builder", "health"]}.
struct BuilderStatAmount final : UpgradeStatAmount {
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// What the player's equipment adds to a stat: {"equipment_stat": ["equipment", "health"]}.
struct EquipmentStatAmount final : UpgradeStatAmount {
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
