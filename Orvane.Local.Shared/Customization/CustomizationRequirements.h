#pragma once

#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

// Observers of these requirements aren't told when the result changes.
namespace Zendrik::Shared {

// Met if the player has chosen a male character, even if it wears a costume that makes it female.
struct IsMaleRequirement : Singleton<IsMaleRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

struct SkinExistRequirement : Requirement {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  std::string SkinId;
  bool IsBackpack = false;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
  static void DeclareFields(Fields<SkinExistRequirement> fields);
};

// Met if the character wears a skin, or if its backpack does when IsBackpack is true.
struct SkinIsNotEmptyRequirement : Requirement {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  bool IsBackpack = false;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
  static void DeclareFields(Fields<SkinIsNotEmptyRequirement> fields);
};

}  // namespace Zendrik::Shared
