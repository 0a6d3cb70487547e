/*
 * Applies rewards that change the player's equipment. Two of them write the grade index of one
 * piece, and the others pass the work on to the player's EquipmentCollectionData. A claim is
 * recorded for whichever set is current, so it has to be awarded before the move to the next set.
 */
#include "Orvane.Local.Shared/Equipment/EquipmentRewards.h"

#include <memory>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult EquipmentGradeReward::Award(IUser& user) const {
  EquipmentData& item = user.GetEquipment(Equipment);
  const auto step = static_cast<int>(Grade->GetLong(user));  // by how many grades, in spite of its name
  const int index = item.GradeIndex.Value() + step;
  // With 5 grades, index 3 and step 3, the sum is 6, so the piece stops at index 4, while the
  // result still reports 3.
  item.GradeIndex.SetValue(ClampGrade(index, item.Description.TotalGrades(), item.Description));
  return std::make_unique<Result>(item.Description, step);
}

void EquipmentGradeReward::CollectInfluences(IUser& user, Influences& influences) const {
  Grade->CollectInfluences(user, influences);
}

void EquipmentGradeReward::DeclareFields(Fields<EquipmentGradeReward> fields) {
  fields("equipment", &EquipmentGradeReward::Equipment);
  fields("grade", &EquipmentGradeReward::Grade);
}

AwardResult EquipmentSetGradeReward::Award(IUser& user) const {
  EquipmentData& item = user.GetEquipment(Equipment);
  const auto index = static_cast<int>(Grade->GetLong(user));
  // The amount is the new index itself, not a step, so awarding the same amount twice leaves the
  // same grade.
  item.GradeIndex.SetValue(ClampGrade(index, item.Description.TotalGrades(), item.Description));
  return std::make_unique<Result>(item.Description, index);
}

void EquipmentSetGradeReward::CollectInfluences(IUser& user, Influences& influences) const {
  Grade->CollectInfluences(user, influences);
}

void EquipmentSetGradeReward::DeclareFields(Fields<EquipmentSetGradeReward> fields) {
  fields("equipment", &EquipmentSetGradeReward::Equipment);
  fields("grade", &EquipmentSetGradeReward::Grade);
}

AwardResult EquipmentCollectionSetCompletionReward::Award(IUser& user) const {
  user.EquipmentCollection().SetCompleted(user, ItemId);
  return std::make_unique<Result>(ItemId);
}

void EquipmentCollectionSetCompletionReward::DeclareFields(Fields<EquipmentCollectionSetCompletionReward> fields) {
  // Despite the key, this is the id of a piece, under which SetCompleted counts the upgrade.
  fields("collection_id", &EquipmentCollectionSetCompletionReward::ItemId);
}

AwardResult EquipmentCollectionMoveNextReward::Award(IUser& user) const {
  user.EquipmentCollection().MoveToNextCollection(user);
  // The result is the same whether or not there was a next set.
  return Result::Instance();
}

AwardResult EquipmentCollectionClaimedReward::Award(IUser& user) const {
  // Throws an InvalidOperationError if there is no current set.
  user.EquipmentCollection().SetClaimed();
  return Result::Instance();
}

}  // namespace Zendrik::Shared
