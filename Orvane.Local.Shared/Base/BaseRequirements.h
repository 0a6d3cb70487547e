/*
 * Conditions on the player's buildings, bases and raid damage. Check works out whether a condition
 * holds for a user, and a CheckLeft describes what is still missing if it doesn't.
 * CollectInfluences adds the data that the outcome depends on to a list. Conditions on a
 * particular building or base take its id from a field that DeclareFields binds, while the others
 * are singletons without parameters.
 */
#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

struct BuildingFinalGradeRequirement : Requirement {
  // Refers to the building's description without owning it, so the description must outlive this
  // result.
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const Shared::BuildingDescription& buildingDescription)
        : BuildingDescription(buildingDescription) {}

    // The member has the same name as its type and hides it inside the struct, so the type needs
    // the `Shared::` prefix.
    const Shared::BuildingDescription& BuildingDescription;
  };

  std::string Building;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BuildingFinalGradeRequirement> fields);
};

// Met if the building has at least this grade, counted from 0.
struct BuildingGradeRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    CheckLeft(const Shared::BuildingDescription& buildingDescription, int grade)
        : BuildingDescription(buildingDescription), Grade(grade) {}

    const Shared::BuildingDescription& BuildingDescription;
    int Grade;
  };

  std::string Building;
  // A value of 2 asks for the third grade, for example. The default asks for no more than the
  // first.
  std::int32_t Grade = 0;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BuildingGradeRequirement> fields);
};

// Met if all buildings of the base have their last grade.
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
  // Carries no details of the user's state, so one shared instance is enough.
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// Met if raids have damaged each of the player's chests as much as possible.
struct BuilderFullDamagedRequirement : Singleton<BuilderFullDamagedRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

// Met until the player has entered their current base for the first time.
struct CurrentBuilderFirstVisitRequirement : Singleton<CurrentBuilderFirstVisitRequirement, Requirement> {
  // Names the base concerned, so unlike the two results above, it can't be one shared instance.
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const Shared::BuilderDescription& builderDescription) : BuilderDescription(builderDescription) {}

    const Shared::BuilderDescription& BuilderDescription;
  };

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
