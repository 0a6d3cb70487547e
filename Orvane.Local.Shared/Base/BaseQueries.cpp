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

int GetBuildingIndexInGroup(const BuildingDescription& building, IUser& user) {
  int index = 0;
  for (const std::string& id : GetBuilder(building, user).Buildings) {
    if (id == building.Id()) break;
    if (user.Metadata().Buildings.Get(id).Group == building.Group) ++index;
  }
  return index;
}

bool BuilderIsFinalGrade(IUser& user, const BuilderDescription& builder) {
  return std::ranges::all_of(builder.Buildings,
                             [&](const std::string& id) { return user.GetBuilding(id).IsFinalGrade(); });
}

bool NextBuilderWaits(IUser& user) {
  const BuilderDescription* const builder = user.CurrentBuilder().Value();
  return builder && !builder->NextBuilderAction.empty() &&
         user.Metadata().Actions.Get(builder->NextBuilderAction).Check(user).IsRight();
}

std::optional<int> TryGetLastCompletedBuildingGroup(IUser& user, const BuilderDescription& builder) {
  std::map<int, bool> completed;
  for (const std::string& id : builder.Buildings) {
    const BuildingData& building = user.GetBuilding(id);
    completed.try_emplace(building.Description.Group, true).first->second &= building.IsFinalGrade();
  }
  // A group numbered -1 counts as none.
  int last = -1;
  for (const auto& [group, isCompleted] : completed) {
    if (!isCompleted) break;
    last = group;
  }
  return last == -1 ? std::nullopt : std::optional(last);
}

std::optional<BuildingGroup> HasBrokeBuilding(IUser& user) {
  const BuildingDamageData& damage = user.RaidChestsDamage();
  if (!damage.IsDamaged()) return std::nullopt;
  return BuildingGroup{damage.DamagedBuilder.Value(), damage.LastDamageBuildingGroup.Value()};
}

std::optional<BuildingGroup> TryGetBuildingDataForDamage(IUser& user) {
  if (const auto broken = HasBrokeBuilding(user)) return broken;
  for (const BuilderDescription* builder : {user.CurrentBuilder().Value(), user.LastCompletedBuilder().Value()}) {
    if (!builder) continue;
    if (const auto group = TryGetLastCompletedBuildingGroup(user, *builder)) return BuildingGroup{builder, *group};
  }
  return std::nullopt;
}

bool IsDamaged(const BuildingData& building, IUser& user) {
  const BuildingDamageData& damage = user.RaidChestsDamage();
  const BuilderDescription* builder = damage.DamagedBuilder.Value();
  if (!builder || builder != &GetBuilder(building.Description, user)) return false;
  if (building.Description.Group != damage.LastDamageBuildingGroup.Value()) return false;
  const auto* chest =
      RaidChestDescription::Enum().TryFromIndex(GetBuildingIndexInGroup(building.Description, user) - 1);
  return chest && damage.Chests[*chest].IsDamaged();
}

}  // namespace Zendrik::Shared
