#pragma once

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Always met.
struct TrueRequirement final : Singleton<TrueRequirement, Requirement> {
  RequirementResult Check(IUser&) const override { return {}; }
  void CollectInfluences(IUser&, Influences&) const override {}
};

// Never met.
struct FalseRequirement final : Singleton<FalseRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser&) const override { return CheckLeft::Instance(); }
  void CollectInfluences(IUser&, Influences&) const override {}
};

struct CompositeRequirement : Requirement {
  void CollectInfluences(IUser& user, Influences& influences) const override;
  std::unique_ptr<StateObserver> Observe(IUser& user) const override;
};

// The base class of AndRequirement and OrRequirement. Both always check all their requirements, even if the first one
// has already decided. A check may draw a random number, and client and server must draw equally often.
struct ListRequirement : CompositeRequirement {
  std::vector<RequirementPointer> Requirements;

  void ForEachChild(FunctionRef<void(const Requirement&)> visit) const override;
  static void DeclareFields(Fields<ListRequirement> fields);
};

struct AndRequirement final : ListRequirement {
  struct CheckLeft : ICheckRequirementLeft {
    std::vector<RequirementResult> Results;  // one for each requirement, including those that are met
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
    RequirementPointer Requirement;  // the other requirement, which is met
  };

  RequirementPointer Requirement;

  RequirementResult Check(IUser& user) const override;
  void ForEachChild(FunctionRef<void(const Shared::Requirement&)> visit) const override { visit(*Requirement); }
  static void DeclareFields(Fields<NotRequirement> fields);
};

}  // namespace Zendrik::Shared
