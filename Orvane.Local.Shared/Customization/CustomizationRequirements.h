#pragma once

#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

// None of these has influences, so their observers never hear of a change.
namespace Zendrik::Shared {

// By the player's choice, whatever the skin prefers.
struct IsMaleRequirement : Singleton<IsMaleRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
};

// The configuration has such a skin.
struct SkinExistRequirement : Requirement {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  std::string SkinId;
  bool IsBackpack = false;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
  static void DeclareFields(Fields<SkinExistRequirement> fields);
};

// The character wears one.
struct SkinIsNotEmptyRequirement : Requirement {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  bool IsBackpack = false;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser&, Influences&) const override {}
  static void DeclareFields(Fields<SkinIsNotEmptyRequirement> fields);
};

}  // namespace Zendrik::Shared
