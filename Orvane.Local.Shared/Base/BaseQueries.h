#pragma once

#include <optional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

// In code, a base is a builder, and a stage is a group. It usually has five buildings: the walls, and four others.
namespace Zendrik::Shared {

// These two throw an InvalidOperationError if there is none.
BuilderData& GetCurrentBuilder(IUser& user);
const BuilderDescription& GetBuilder(const BuildingDescription& building, IUser& user);
// 0 stands for the walls, 1 for the next building.
int GetBuildingIndexInGroup(const BuildingDescription& building, IUser& user);

// Returns whether all buildings of the base are finished.
bool BuilderIsFinalGrade(IUser& user, const BuilderDescription& builder);
// Returns whether the player has finished the current base, and can go on to the next one.
bool NextBuilderWaits(IUser& user);
// Stages after an unfinished one don't count: if 1, 2 and 4 are finished, this is 2.
std::optional<int> TryGetLastCompletedBuildingGroup(IUser& user, const BuilderDescription& builder);

struct BuildingGroup {
  const BuilderDescription* Builder;  // null if a chest is damaged, but the player's state doesn't say in which base
  int Group;
};
// Returns the stage that the player has to repair after raids, or nothing. In a stage with fewer than five buildings,
// raids may also damage chests to which no building belongs. Nobody can repair these.
std::optional<BuildingGroup> HasBrokeBuilding(IUser& user);
// The stage that the next raid will damage: the one that is damaged already, or else the one that was finished last.
std::optional<BuildingGroup> TryGetBuildingDataForDamage(IUser& user);
// Raids never damage the walls of a stage. Each of the other four buildings belongs to one of the four chests that
// raiders can choose, and is damaged together with it.
bool IsDamaged(const BuildingData& building, IUser& user);

}  // namespace Zendrik::Shared
