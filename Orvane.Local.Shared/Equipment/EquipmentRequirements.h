#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Observers of this one and the next hear only of a change of the current set.
struct CurrentEquipmentCollectionCompletedRequirement
    : Singleton<CurrentEquipmentCollectionCompletedRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// The current set is complete, and its reward claimed.
struct EquipmentCollectionRewardIsClaimedRequirement
    : Singleton<EquipmentCollectionRewardIsClaimedRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

struct EquipmentFinalGradeRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(std::string equipmentId) : EquipmentId(std::move(equipmentId)) {}

    std::string EquipmentId;
  };

  std::string Equipment;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<EquipmentFinalGradeRequirement> fields);
};

// The item's grade index is at least Grade.
struct EquipmentGradeRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    CheckLeft(std::string equipmentId, int grade) : EquipmentId(std::move(equipmentId)), Grade(grade) {}

    std::string EquipmentId;
    int Grade;
  };

  std::string Equipment;
  std::int32_t Grade = 0;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<EquipmentGradeRequirement> fields);
};

}  // namespace Zendrik::Shared
