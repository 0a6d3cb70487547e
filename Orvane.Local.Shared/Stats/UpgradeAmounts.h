#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// The base class of amounts that say how much the player's upgrades add to a stat in total. StatMap is the id of the
// StatsMapDescription that says what each upgrade adds.
struct UpgradeStatAmount : Amount {
  std::string StatMap;
  std::string Stat;

  bool IsDouble(IUser&) const override { return false; }
  std::int64_t GetLong(IUser& user) const override;
  static void DeclareFields(Fields<UpgradeStatAmount> fields);

 protected:
  void AddUpgrade(double& sum, IUser& user, const StatsMapDescription& upgradeEffects,
                  const std::string& upgradeAction) const;
};

// In {"builder_stat": ["builder", "health"]}, "builder" is the StatsMapDescription that says what each building adds.
struct BuilderStatAmount final : UpgradeStatAmount {
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// In {"equipment_stat": ["equipment", "health"]}, "equipment" is the StatsMapDescription with what each piece adds.
struct EquipmentStatAmount final : UpgradeStatAmount {
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
