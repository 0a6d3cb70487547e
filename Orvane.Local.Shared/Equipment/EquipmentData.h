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

  // These throw an error if GradeIndex lies beyond the last grade. An interval is a group of grades that look alike.
  const Shared::Grade& Grade() const { return Description.GetGrade(GradeIndex.Value()); }
  const GradesInterval& GradeInterval() const;
  int GetIntervalIndex() const { return Description.GetIntervalIndex(GradeIndex.Value()); }
  bool IsFinalGrade() const { return GradeIndex.Value() + 1 == Description.TotalGrades(); }

  bool TryReadValue(const Framework::IValue& value) override;

  bool operator==(const EquipmentData& other) const {
    return Description.Id() == other.Description.Id() && GradeIndex.Value() == other.GradeIndex.Value();
  }
};

// How far the player has come with the sets of equipment. Upgrades lead each piece, such as the hat, from one set to
// the next. When all pieces belong to the current set, this set is complete, and the player gets a reward.
//
// The functions about the current set throw an InvalidOperationError if there is none.
struct EquipmentCollectionData : CompositeData {
  explicit EquipmentCollectionData(const Metadata& metadata);

  ReferenceData<EquipmentCollectionDescription> Current;
  ReferenceMapData<EquipmentCollectionDescription, BoolData> ClaimedRewards;
  // How often upgrades have moved each piece of equipment on to the next set, by the id of the piece.
  DictionaryData<std::string, IntData> CompletedEquipments{
      *this, "completed_equipments", 10, {}, [](std::string_view) { return IntData(MinInt, MaxInt); }};

  // Call this when an upgrade has moved a piece of equipment on to the next set.
  void SetCompleted(IUser& user, std::string_view equipmentId);
  // If there is no next set, nothing changes.
  void MoveToNextCollection(IUser& user);
  void SetClaimed() { ClaimedRewards[CurrentCollection()].SetValue(true); }
  bool CurrentCollectionRewardIsClaimed() const { return ClaimedRewards[CurrentCollection()].Value(); }
  bool CurrentCollectionCompleted() const;

 private:
  const EquipmentCollectionDescription& CurrentCollection() const;
};

}  // namespace Zendrik::Shared
