#pragma once

#include <algorithm>
#include <vector>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

struct ChestDamageData : CompositeData {
  IntData DamageAmount{*this, "damage", 0, RaidChestRules::MaxDamage};
  BoolData Exploded{*this, "exploded"};             // a raid on it did no damage
  Child<UserInfoData> Attacker{*this, "attacker"};  // the last one who did

  bool IsDamaged() const { return DamageAmount.Value() > 0; }
  bool IsCompletelyBroken() const { return DamageAmount.Value() == RaidChestRules::MaxDamage; }
  void Damage() { DamageAmount.SetValue(std::min(DamageAmount.Value() + 1, RaidChestRules::MaxDamage)); }
  void Repair() { DamageAmount.SetValue(0); }
};

// What raids have done to a base: to its chests, and which of its buildings show that.
struct BuildingDamageData : CompositeData {
  explicit BuildingDamageData(const Metadata& metadata);

  ReferenceMapData<RaidChestDescription, ChestDamageData> Chests{*this, "chests", RaidChestDescription::Enum()};
  IntData LastDamageBuildingGroup{*this, "last_damage_building_group", MinInt, MaxInt};
  ReferenceData<BuilderDescription> DamagedBuilder;  // stays until the last chest is repaired

  bool IsDamaged() const { return DamagedBuilder.Value() || IsAnyChestDamaged(); }
  // For each chest, in their order.
  std::vector<bool> CompletelyBrokenChests() const;
  void Damage(const BuilderDescription* builder, int buildingGroup, const RaidChestDescription& chest,
              const UserInfoData& attacker);
  void TryResetDamagedBuilderData();

 private:
  bool IsAnyChestDamaged() const;
};

}  // namespace Zendrik::Shared
