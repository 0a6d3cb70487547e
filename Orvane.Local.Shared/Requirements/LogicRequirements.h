#pragma once

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

struct TrueRequirement final : Singleton<TrueRequirement, Requirement> {
  RequirementResult Check(IUser&) const override { return {}; }
  void CollectInfluences(IUser&, Influences&) const override {}
};

struct FalseRequirement final : Singleton<FalseRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser&) const override { return CheckLeft::Instance(); }
  void CollectInfluences(IUser&, Influences&) const override {}
};

// The base of those that are made of other requirements, and follow them.
struct CompositeRequirement : Requirement {
  void CollectInfluences(IUser& user, Influences& influences) const override;
  std::unique_ptr<StateObserver> Observe(IUser& user) const override;
};

// Checks all of them even when the answer is known, for a check may draw a random number.
struct ListRequirement : CompositeRequirement {
  std::vector<RequirementPointer> Requirements;

  void ForEachChild(FunctionRef<void(const Requirement&)> visit) const override;
  static void DeclareFields(Fields<ListRequirement> fields);
};

struct AndRequirement final : ListRequirement {
  struct CheckLeft : ICheckRequirementLeft {
    std::vector<RequirementResult> Results;  // of those that were met, too
  };

  RequirementResult Check(IUser& user) const override;
};

struct OrRequirement final : ListRequirement {
  struct CheckLeft : ICheckRequirementLeft {
    std::vector<RequirementResult> Results;
  };

  RequirementResult Check(IUser& user) const override;
};

struct NotRequirement final : CompositeRequirement {
  struct CheckLeft : ICheckRequirementLeft {
    RequirementPointer Requirement;  // which was met
  };

  RequirementPointer Requirement;

  RequirementResult Check(IUser& user) const override;
  void ForEachChild(FunctionRef<void(const Shared::Requirement&)> visit) const override { visit(*Requirement); }
  static void DeclareFields(Fields<NotRequirement> fields);
};

}  // namespace Zendrik::Shared
