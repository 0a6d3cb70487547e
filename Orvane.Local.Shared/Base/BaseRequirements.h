#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

struct BuildingFinalGradeRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const Shared::BuildingDescription& buildingDescription)
        : BuildingDescription(buildingDescription) {}

    const Shared::BuildingDescription& BuildingDescription;
  };

  std::string Building;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BuildingFinalGradeRequirement> fields);
};

// The building's grade index is at least Grade.
struct BuildingGradeRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    CheckLeft(const Shared::BuildingDescription& buildingDescription, int grade)
        : BuildingDescription(buildingDescription), Grade(grade) {}

    const Shared::BuildingDescription& BuildingDescription;
    int Grade;
  };

  std::string Building;
  std::int32_t Grade = 0;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BuildingGradeRequirement> fields);
};

// All its buildings have their final grade.
struct BuilderCompleteRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const Shared::BuilderDescription& builderDescription) : BuilderDescription(builderDescription) {}

    const Shared::BuilderDescription& BuilderDescription;
  };

  std::string Builder;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BuilderCompleteRequirement> fields);
};

struct BuilderDamagedRequirement : Singleton<BuilderDamagedRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// Every chest is completely broken.
struct BuilderFullDamagedRequirement : Singleton<BuilderFullDamagedRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// The current builder has not been seen yet. Without one, it throws an InvalidOperationError.
struct CurrentBuilderFirstVisitRequirement : Singleton<CurrentBuilderFirstVisitRequirement, Requirement> {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const Shared::BuilderDescription& builderDescription) : BuilderDescription(builderDescription) {}

    const Shared::BuilderDescription& BuilderDescription;
  };

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
