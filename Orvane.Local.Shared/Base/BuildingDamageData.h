#pragma once

#include <algorithm>
#include <vector>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

// What raids have done to one of the player's chests since it was last repaired.
struct ChestDamageData : CompositeData {
  IntData DamageAmount{*this, "damage", 0, RaidChestRules::MaxDamage};
  // Whether a raid on this chest has failed, usually because the raider has set off one of the player's mines.
  BoolData Exploded{*this, "exploded"};
  Child<UserInfoData> Attacker{*this, "attacker"};  // who has damaged the chest last

  bool IsDamaged() const { return DamageAmount.Value() > 0; }
  bool IsCompletelyBroken() const { return DamageAmount.Value() == RaidChestRules::MaxDamage; }
  void Damage() { DamageAmount.SetValue(std::min(DamageAmount.Value() + 1, RaidChestRules::MaxDamage)); }
  void Repair() { DamageAmount.SetValue(0); }
};

// What raids have done to the player. Those that succeed damage one of the player's four chests. Every chest belongs to
// a building, which then looks damaged. These buildings are in one stage (LastDamageBuildingGroup) of one base
// (DamagedBuilder).
struct BuildingDamageData : CompositeData {
  explicit BuildingDamageData(const Metadata& metadata);

  ReferenceMapData<RaidChestDescription, ChestDamageData> Chests{*this, "chests", RaidChestDescription::Enum()};
  IntData LastDamageBuildingGroup{*this, "last_damage_building_group", MinInt, MaxInt};
  ReferenceData<BuilderDescription> DamagedBuilder;  // null once all chests are repaired

  bool IsDamaged() const { return DamagedBuilder.Value() || IsAnyChestDamaged(); }
  std::vector<bool> CompletelyBrokenChests() const;  // one for each chest
  void Damage(const BuilderDescription* builder, int buildingGroup, const RaidChestDescription& chest,
              const UserInfoData& attacker);
  void TryResetDamagedBuilderData();

 private:
  bool IsAnyChestDamaged() const;
};

}  // namespace Zendrik::Shared
