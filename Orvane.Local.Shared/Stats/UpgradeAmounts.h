#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// What all the upgrades that the player has made add to a stat. It is summed in doubles, and counts as whole.
struct UpgradeStatAmount : Amount {
  std::string StatMap;
  std::string Stat;

  bool IsDouble(IUser&) const override { return false; }
  std::int64_t GetLong(IUser& user) const override;
  static void DeclareFields(Fields<UpgradeStatAmount> fields);

 protected:
  void AddUpgrade(double& sum, IUser& user, const StatsMapDescription& map, const std::string& upgradeAction) const;
};

struct BuilderStatAmount final : UpgradeStatAmount {
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

struct EquipmentStatAmount final : UpgradeStatAmount {
  double GetDouble(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
