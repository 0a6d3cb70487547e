/*
 * Checks how far a player's buildings are upgraded, whether raids have damaged the chests, and
 * whether the current base is still unseen. A Check that is met returns an empty result; otherwise
 * it returns a CheckLeft, which carries the building or base if the requirement concerns a
 * particular one. CollectInfluences lists the data on which the result of Check depends. The two
 * have to be changed together, or observers would miss changes.
 */
#include "Orvane.Local.Shared/Base/BaseRequirements.h"

#include <memory>
#include <string>

#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

RequirementResult BuildingFinalGradeRequirement::Check(IUser& user) const {
  const BuildingData& building = user.GetBuilding(Building);
  if (building.IsFinalGrade()) return {};
  return std::make_unique<CheckLeft>(building.Description);
}

void BuildingFinalGradeRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetBuilding(Building));
}

void BuildingFinalGradeRequirement::DeclareFields(Fields<BuildingFinalGradeRequirement> fields) {
  fields("building", &BuildingFinalGradeRequirement::Building);
}

RequirementResult BuildingGradeRequirement::Check(IUser& user) const {
  const BuildingData& building = user.GetBuilding(Building);
  // Higher grades are enough, too: if Grade is 2, a building with grade 3 passes.
  if (building.GradeIndex.Value() >= Grade) return {};
  return std::make_unique<CheckLeft>(building.Description, Grade);
}

void BuildingGradeRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetBuilding(Building));
}

void BuildingGradeRequirement::DeclareFields(Fields<BuildingGradeRequirement> fields) {
  fields("building", &BuildingGradeRequirement::Building);
  // Grades are counted from 0, so a grade of 0 is met by a building that has no upgrades yet.
  fields("grade", &BuildingGradeRequirement::Grade, 0);
}

RequirementResult BuilderCompleteRequirement::Check(IUser& user) const {
  const BuilderDescription& builder = user.Metadata().Builders.Get(Builder);
  // A base without any buildings counts as complete.
  if (BuilderIsFinalGrade(user, builder)) return {};
  return std::make_unique<CheckLeft>(builder);
}

void BuilderCompleteRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  // A single unfinished building makes Check fail, so a change to any of them can alter the
  // result.
  for (const std::string& id : user.Metadata().Builders.Get(Builder).Buildings) {
    influences.push_back(&user.GetBuilding(id));
  }
}

void BuilderCompleteRequirement::DeclareFields(Fields<BuilderCompleteRequirement> fields) {
  fields("builder", &BuilderCompleteRequirement::Builder);
}

RequirementResult BuilderDamagedRequirement::Check(IUser& user) const {
  if (user.RaidChestsDamage().IsDamaged()) return {};
  // This failure has no details to carry, so one shared object is enough.
  return CheckLeft::Instance();
}

void BuilderDamagedRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.RaidChestsDamage());
}

RequirementResult BuilderFullDamagedRequirement::Check(IUser& user) const {
  for (const auto& [description, chest] : user.RaidChestsDamage().Chests) {
    // One chest that isn't completely broken decides the result. Chests to which no building
    // belongs count as well.
    if (!chest.IsCompletelyBroken()) return CheckLeft::Instance();
  }
  return {};
}

void BuilderFullDamagedRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.RaidChestsDamage().Chests);
}

RequirementResult CurrentBuilderFirstVisitRequirement::Check(IUser& user) const {
  // Throws an InvalidOperationError if the player has no current builder. The same goes for
  // CollectInfluences.
  const BuilderData& builder = GetCurrentBuilder(user);
  if (!builder.IsSeen.Value()) return {};
  return std::make_unique<CheckLeft>(builder.Description);
}

void CurrentBuilderFirstVisitRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&GetCurrentBuilder(user));
}

}  // namespace Zendrik::Shared
