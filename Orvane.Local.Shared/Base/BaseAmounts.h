#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"

namespace Zendrik::Shared {

// Grades are counted from 0.
struct BuildingGradeAmount final : WholeAmount {
  std::string Building;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BuildingGradeAmount> fields);
};

// One less than the number of builders: 3 for three bases and the workshop.
struct BuilderMaxQuantityAmount final : Singleton<BuilderMaxQuantityAmount, WholeAmount> {
  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

// How much supply it costs to repair a raided chest. For a chest with 2 points of damage, this is a part of what the
// last two upgrades of a building have cost. The counter "builder_repair_price_percentage" says how large this part is:
// 50 means half.
struct BuilderRepairAmount final : WholeAmount {
  const RaidChestDescription* Chest = nullptr;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BuilderRepairAmount> fields);
};

}  // namespace Zendrik::Shared
