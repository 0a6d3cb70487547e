#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"

namespace Zendrik::Shared {

struct BuildingGradeAmount final : WholeAmount {
  std::string Building;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BuildingGradeAmount> fields);
};

// The index of the configuration's last builder.
struct BuilderMaxQuantityAmount final : Singleton<BuilderMaxQuantityAmount, WholeAmount> {
  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

// The supply that it costs to repair a raided chest: a share of the price of one of its building's last grades for each
// point of damage.
struct BuilderRepairAmount final : WholeAmount {
  const RaidChestDescription* Chest = nullptr;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BuilderRepairAmount> fields);
};

}  // namespace Zendrik::Shared
