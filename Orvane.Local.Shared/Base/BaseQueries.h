#pragma once

#include <optional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

// What rewards and screens ask about a player's base.
namespace Zendrik::Shared {

// The builder that the player works on. Without one, an InvalidOperationError.
BuilderData& GetCurrentBuilder(IUser& user);
// The first that lists the building. Without one, an InvalidOperationError.
const BuilderDescription& GetBuilder(const BuildingDescription& building, IUser& user);
int GetBuildingIndexInGroup(const BuildingDescription& building, IUser& user);

// Whether all its buildings are.
bool BuilderIsFinalGrade(IUser& user, const BuilderDescription& builder);
// The base is finished, and the player has not gone on to the next.
bool NextBuilderWaits(IUser& user);
// The highest group that is complete together with all below it.
std::optional<int> TryGetLastCompletedBuildingGroup(IUser& user, const BuilderDescription& builder);

// The buildings on which raids show.
struct BuildingGroup {
  const BuilderDescription* Builder;  // null where chests are damaged and no builder is on record
  int Group;
};
// Those that show damage now.
std::optional<BuildingGroup> HasBrokeBuilding(IUser& user);
// Those that the next raid would damage: the same again, or else the ones completed last.
std::optional<BuildingGroup> TryGetBuildingDataForDamage(IUser& user);
// The second to fifth buildings of the damaged group stand for the four chests.
bool IsDamaged(const BuildingData& building, IUser& user);

}  // namespace Zendrik::Shared
