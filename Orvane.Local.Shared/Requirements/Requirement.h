#pragma once

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Influences.h"
#include "Orvane.Local.Shared/Descriptions/Results.h"

// A requirement is a condition on the player's state, such as having 1000 supply. An action has a requirement in the
// configuration, and the player can only carry out the action while this is met. A new kind of requirement looks like
// this:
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

// Says why a requirement isn't met.
struct ICheckRequirementLeft {
  virtual ~ICheckRequirementLeft() = default;
};
using RequirementResult = CheckResult<ICheckRequirementLeft>;

struct Requirement : IDependentData {
  // Returns an empty result if the requirement is met, and otherwise the reason why it isn't.
  virtual RequirementResult Check(IUser& user) const = 0;
  bool IsMet(IUser& user) const { return Check(user).IsRight(); }
  // Whether the check draws from the player's random numbers.
  virtual bool IsDrawn() const;
  // The observer tells when the requirement begins or ceases to be met. The caller has to activate it.
  virtual std::unique_ptr<StateObserver> Observe(IUser& user) const;
  // Lets code search a requirement for parts of a certain kind (Composites.h).
  virtual void ForEachChild(FunctionRef<void(const Requirement&)>) const {}

  static const RequirementPointer& True();
  static const RequirementPointer& False();
  static void DeclareVariants(Variants<RequirementPointer> variants);
};

// If one of the two is null, returns the other one.
RequirementPointer operator&(const RequirementPointer& first, const RequirementPointer& second);

}  // namespace Zendrik::Shared
