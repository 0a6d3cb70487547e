#pragma once

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Influences.h"
#include "Orvane.Local.Shared/Descriptions/Results.h"

// A condition on a player's state. A kind of it reads:
//
//   struct QuestActiveRequirement : Requirement {
//     struct CheckLeft : ICheckRequirementLeft { ... };
//     RequirementResult Check(IUser& user) const override {
//       if (met) return {};
//       return std::make_unique<CheckLeft>(...);
//     }
//     void CollectInfluences(IUser& user, Influences& influences) const override;
//     static void DeclareFields(Fields<QuestActiveRequirement> fields);
//   };
namespace Zendrik::Shared {

struct Requirement;
class StateObserver;
using RequirementPointer = std::shared_ptr<const Requirement>;

// Why a requirement isn't met; each kind has a record of its own.
struct ICheckRequirementLeft {
  virtual ~ICheckRequirementLeft() = default;
};
using RequirementResult = CheckResult<ICheckRequirementLeft>;

struct Requirement : IDependentData {
  virtual RequirementResult Check(IUser& user) const = 0;
  bool IsMet(IUser& user) const { return Check(user).IsRight(); }
  // Follows whether it is met, by default through its influences. Not yet active.
  virtual std::unique_ptr<StateObserver> Observe(IUser& user) const;
  // For the searches of Composites.h.
  virtual void ForEachChild(FunctionRef<void(const Requirement&)>) const {}

  static const RequirementPointer& True();
  static const RequirementPointer& False();
  static void DeclareVariants(Variants<RequirementPointer> variants);
};

// Both in one, as simple as it gets; either may be null.
RequirementPointer operator&(const RequirementPointer& first, const RequirementPointer& second);

}  // namespace Zendrik::Shared
