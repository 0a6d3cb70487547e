/*
 * Tests conditions on the player's equipment, either on the current set or on a single piece.
 * Check returns an empty result if the condition is met, and otherwise an object that stands for
 * what is left. CollectInfluences names the data whose changes call for a new check.
 */
#include "Orvane.Local.Shared/Equipment/EquipmentRequirements.h"

#include <memory>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

RequirementResult CurrentEquipmentCollectionCompletedRequirement::Check(IUser& user) const {
  // Throws an InvalidOperationError if there is no current set.
  if (user.EquipmentCollection().CurrentCollectionCompleted()) return {};
  return CheckLeft::Instance();
}

void CurrentEquipmentCollectionCompletedRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.EquipmentCollection().Current);
}

RequirementResult EquipmentCollectionRewardIsClaimedRequirement::Check(IUser& user) const {
  const EquipmentCollectionData& sets = user.EquipmentCollection();
  // The claim is stored per set, so once the next set becomes current, its own entry counts.
  if (sets.CurrentCollectionRewardIsClaimed() && sets.CurrentCollectionCompleted()) return {};
  return CheckLeft::Instance();
}

void EquipmentCollectionRewardIsClaimedRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.EquipmentCollection().Current);
}

RequirementResult EquipmentFinalGradeRequirement::Check(IUser& user) const {
  // With 9 grades, this is met at index 8, because IsFinalGrade compares 8 + 1 with the total.
  if (user.GetEquipment(Equipment).IsFinalGrade()) return {};
  return std::make_unique<CheckLeft>(Equipment);
}

void EquipmentFinalGradeRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetEquipment(Equipment));
}

void EquipmentFinalGradeRequirement::DeclareFields(Fields<EquipmentFinalGradeRequirement> fields) {
  fields("equipment", &EquipmentFinalGradeRequirement::Equipment);
}

RequirementResult EquipmentGradeRequirement::Check(IUser& user) const {
  // A higher grade also passes: if Grade is 3, index 2 fails, while 3 and 4 pass.
  if (user.GetEquipment(Equipment).GradeIndex.Value() >= Grade) return {};
  return std::make_unique<CheckLeft>(Equipment, Grade);
}

void EquipmentGradeRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetEquipment(Equipment));
}

void EquipmentGradeRequirement::DeclareFields(Fields<EquipmentGradeRequirement> fields) {
  // The key is "building", but its value is the id of a piece of equipment, which Check passes to
  // GetEquipment.
  fields("building", &EquipmentGradeRequirement::Equipment);
  fields("grade", &EquipmentGradeRequirement::Grade, 0);
}

}  // namespace Zendrik::Shared
