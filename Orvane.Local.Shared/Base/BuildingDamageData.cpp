#include "Orvane.Local.Shared/Base/BuildingDamageData.h"

#include <vector>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

BuildingDamageData::BuildingDamageData(const Metadata& metadata)
    : DamagedBuilder(*this, "last_damaged_builder", metadata.Builders.Enum()) {}

bool BuildingDamageData::IsAnyChestDamaged() const {
  for (const auto& [description, chest] : Chests) {
    if (chest.IsDamaged()) return true;
  }
  return false;
}

std::vector<bool> BuildingDamageData::CompletelyBrokenChests() const {
  std::vector<bool> broken;
  for (const auto& [description, chest] : Chests) broken.push_back(chest.IsCompletelyBroken());
  return broken;
}

// In a raid, somebody damages one of the player's chests. Each chest belongs to a building of the base, which then
// looks damaged, too. `builder` is this base. It has several groups of buildings, and the chests belong to
// `buildingGroup`.
void BuildingDamageData::Damage(const BuilderDescription* builder, int buildingGroup, const RaidChestDescription& chest,
                                const UserInfoData& attacker) {
  LastDamageBuildingGroup.SetValue(buildingGroup);
  DamagedBuilder.SetValue(builder);
  Chests[chest].Attacker.Set(attacker);
  Chests[chest].Damage();
}

void BuildingDamageData::TryResetDamagedBuilderData() {
  if (DamagedBuilder.Value() && !IsAnyChestDamaged()) DamagedBuilder.SetValue(nullptr);
}

}  // namespace Zendrik::Shared
