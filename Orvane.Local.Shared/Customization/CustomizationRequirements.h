#pragma once

#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

// Requirements about what the player's character looks like. Observers of these requirements aren't told when the
// result changes.
namespace Zendrik::Shared {

// Met if the player has chosen a male character, even if it wears a costume that makes it female.
struct IsMaleRequirement : Singleton<IsMaleRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

// Met if the configuration has this skin.
struct SkinExistRequirement : Requirement {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  std::string SkinId;
  bool IsBackpack = false;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
  static void DeclareFields(Fields<SkinExistRequirement> fields);
};

// Met if the character wears a skin. If IsBackpack is true, this asks for a skin on the backpack instead.
struct SkinIsNotEmptyRequirement : Requirement {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  bool IsBackpack = false;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
  static void DeclareFields(Fields<SkinIsNotEmptyRequirement> fields);
};

}  // namespace Zendrik::Shared
