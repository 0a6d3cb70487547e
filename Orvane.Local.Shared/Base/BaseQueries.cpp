#include "Orvane.Local.Shared/Base/BaseQueries.h"

#include <algorithm>
#include <map>
#include <optional>
#include <string>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

BuilderData& GetCurrentBuilder(IUser& user) {
  const BuilderDescription* builder = user.CurrentBuilder().Value();
  if (!builder) throw Framework::InvalidOperationError("The player has no current builder");
  return user.Builders()[*builder];
}

const BuilderDescription& GetBuilder(const BuildingDescription& building, IUser& user) {
  for (const BuilderDescription& builder : user.Metadata().Builders) {
    if (builder.HasBuilding(building.Id())) return builder;
  }
  throw Framework::InvalidOperationError("Builder not found for building: " + building.Id());
}

// The buildings of a base are built in stages. Those of the same stage have the same Group.
int GetBuildingIndexInGroup(const BuildingDescription& building, IUser& user) {
  int index = 0;
  for (const std::string& id : GetBuilder(building, user).Buildings) {
    if (id == building.Id()) break;
    const bool isInSameStage = user.Metadata().Buildings.Get(id).Group == building.Group;
    if (isInSameStage) ++index;
  }
  return index;
}

bool BuilderIsFinalGrade(IUser& user, const BuilderDescription& builder) {
  return std::ranges::all_of(builder.Buildings,
                             [&](const std::string& id) { return user.GetBuilding(id).IsFinalGrade(); });
}

bool NextBuilderWaits(IUser& user) {
  const BuilderDescription* const builder = user.CurrentBuilder().Value();
  const bool hasNext = builder && !builder->NextBuilderAction.empty();
  return hasNext && user.Metadata().Actions.Get(builder->NextBuilderAction).Check(user).IsRight();
}

// The buildings of a base are grouped in stages. Returns the last stage before the first that isn't finished.
std::optional<int> TryGetLastCompletedBuildingGroup(IUser& user, const BuilderDescription& builder) {
  std::map<int, bool> isFinishedByStage;
  for (const std::string& id : builder.Buildings) {
    const BuildingData& building = user.GetBuilding(id);
    isFinishedByStage.try_emplace(building.Description.Group, true);
    if (!building.IsFinalGrade()) isFinishedByStage[building.Description.Group] = false;
  }

  constexpr int none = -1;
  int lastFinished = none;
  for (const auto& [stage, isFinished] : isFinishedByStage) {
    if (!isFinished) break;
    lastFinished = stage;
  }
  return lastFinished == none ? std::nullopt : std::optional(lastFinished);
}

std::optional<BuildingGroup> HasBrokeBuilding(IUser& user) {
  const BuildingDamageData& damage = user.RaidChestsDamage();
  const BuilderDescription* const base = damage.DamagedBuilder.Value();
  const auto isDamaged = [&](const std::string& id) { return IsDamaged(user.GetBuilding(id), user); };
  if (!base || std::ranges::none_of(base->Buildings, isDamaged)) return std::nullopt;
  return BuildingGroup{base, damage.LastDamageBuildingGroup.Value()};
}

// Returns the stage of a base that the next raid will damage. The buildings of a stage form a group.
std::optional<BuildingGroup> TryGetBuildingDataForDamage(IUser& user) {
  // Until the stage that is damaged already is repaired, further raids hit it again.
  const BuildingDamageData& damage = user.RaidChestsDamage();
  if (damage.IsDamaged()) return BuildingGroup{damage.DamagedBuilder.Value(), damage.LastDamageBuildingGroup.Value()};

  // If nothing is damaged, raids hit the stage that was finished last. If the player has just moved to a new base, that
  // stage is in the old one.
  for (const BuilderDescription* builder : {user.CurrentBuilder().Value(), user.LastCompletedBuilder().Value()}) {
    if (!builder) continue;
    const std::optional<int> stage = TryGetLastCompletedBuildingGroup(user, *builder);
    if (stage) return BuildingGroup{.Builder = builder, .Group = *stage};
  }
  return std::nullopt;
}

// In a raid, somebody damages one of the player's chests. Each chest belongs to a building of the base, which then
// looks damaged, too.
bool IsDamaged(const BuildingData& building, IUser& user) {
  // Only one stage of one base can be damaged at a time.
  const BuildingDamageData& damage = user.RaidChestsDamage();
  const BuilderDescription* const damagedBase = damage.DamagedBuilder.Value();
  if (!damagedBase || damagedBase != &GetBuilder(building.Description, user)) return false;
  if (building.Description.Group != damage.LastDamageBuildingGroup.Value()) return false;

  // The first building is the walls, which raids never damage. Each of the others has a chest.
  const int chestIndex = GetBuildingIndexInGroup(building.Description, user) - 1;
  const RaidChestDescription* const chest = RaidChestDescription::Enum().TryFromIndex(chestIndex);
  return chest && damage.Chests[*chest].IsDamaged();
}

}  // namespace Zendrik::Shared
