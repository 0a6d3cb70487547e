#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Equipment/EquipmentDescription.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

struct EquipmentData : CompositeData {
  explicit EquipmentData(const EquipmentDescription& description) : Description(description) {}

  const EquipmentDescription& Description;
  IntData GradeIndex{*this, "grade", 0, std::max(Description.TotalGrades(), 1)};

  // Past the last grade these two throw.
  const Shared::Grade& Grade() const { return Description.GetGrade(GradeIndex.Value()); }
  const GradesInterval& GradeInterval() const;
  int GetIntervalIndex() const { return Description.GetIntervalIndex(GradeIndex.Value()); }
  bool IsFinalGrade() const { return GradeIndex.Value() + 1 == Description.TotalGrades(); }

  bool operator==(const EquipmentData& other) const {
    return Description.Id() == other.Description.Id() && GradeIndex.Value() == other.GradeIndex.Value();
  }
};

// The player's way through the sets of equipment. What speaks of the current set throws an InvalidOperationError while
// there is none.
struct EquipmentCollectionData : CompositeData {
  explicit EquipmentCollectionData(const Metadata& metadata);

  ReferenceData<EquipmentCollectionDescription> Current;
  ReferenceMapData<EquipmentCollectionDescription, BoolData> ClaimedRewards;
  // How often, by the id of the equipment.
  DictionaryData<std::string, IntData> CompletedEquipments{
      *this, "completed_equipments", 10, {}, [](std::string_view) { return IntData(MinInt, MaxInt); }};

  void SetCompleted(IUser& user, std::string_view equipmentId);
  // The last set stays the current one.
  void MoveToNextCollection(IUser& user);
  void SetClaimed() { ClaimedRewards[CurrentCollection()].SetValue(true); }
  bool CurrentCollectionRewardIsClaimed() const { return ClaimedRewards[CurrentCollection()].Value(); }
  bool CurrentCollectionCompleted() const;

 private:
  const EquipmentCollectionDescription& CurrentCollection() const;
};

}  // namespace Zendrik::Shared
