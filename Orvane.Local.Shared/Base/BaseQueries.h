#pragma once

#include <optional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

// Functions that look up something about the player's bases. In code, a base is a builder, and a stage of it is a
// group. A stage usually has five buildings: the walls, and then four others.
namespace Zendrik::Shared {

// Returns the base that the player is building now. Throws an InvalidOperationError if there is none.
BuilderData& GetCurrentBuilder(IUser& user);
// Returns the first base that has this building. Throws an InvalidOperationError if there is none.
const BuilderDescription& GetBuilder(const BuildingDescription& building, IUser& user);
// Returns the building's position in its stage: 0 for the walls, 1 for the next building.
int GetBuildingIndexInGroup(const BuildingDescription& building, IUser& user);

// Returns whether all buildings of the base are finished.
bool BuilderIsFinalGrade(IUser& user, const BuilderDescription& builder);
// Returns whether the player has finished the current base, and can go on to the next one.
bool NextBuilderWaits(IUser& user);
// Returns the last finished stage of the base. Stages after an unfinished one don't count: if 1, 2 and 4 are finished,
// it is 2. Returns nothing if the first one is unfinished.
std::optional<int> TryGetLastCompletedBuildingGroup(IUser& user, const BuilderDescription& builder);

// A stage of one of the player's bases.
struct BuildingGroup {
  const BuilderDescription* Builder;  // null if a chest is damaged, but the player's state doesn't say in which base
  int Group;
};
// Returns the stage that raids have damaged, or nothing if no damage is left.
std::optional<BuildingGroup> HasBrokeBuilding(IUser& user);
// Returns the stage that the next raid will damage: the one that is damaged already, or otherwise the one that was
// finished last. Returns nothing if the player hasn't finished any yet.
std::optional<BuildingGroup> TryGetBuildingDataForDamage(IUser& user);
// Returns whether raids have damaged this building. The walls of a stage never are. Each of the other four buildings
// belongs to one of the four chests that raiders can choose, and is damaged together with its chest.
bool IsDamaged(const BuildingData& building, IUser& user);

}  // namespace Zendrik::Shared
