#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Met if the current set of equipment is complete: the hat and all other pieces that the player wears belong to it.
// Observers don't notice when the set becomes complete, but only when the next set begins.
struct CurrentEquipmentCollectionCompletedRequirement
    : Singleton<CurrentEquipmentCollectionCompletedRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// Met if the current set of equipment is complete, and the player has got the reward for it. Observers only notice when
// the next set begins.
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

// Met if this piece of equipment has at least this grade, counted from 0.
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
