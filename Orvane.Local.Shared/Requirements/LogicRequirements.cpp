#include "Orvane.Local.Shared/Requirements/LogicRequirements.h"

#include "Orvane.Local.Shared/Observers/Observer.h"

namespace Zendrik::Shared {

void CompositeRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  ForEachChild([&](const Requirement& child) { child.CollectInfluences(user, influences); });
}

// Returns an observer that checks this requirement again whenever one of its parts begins or ceases to be met.
std::unique_ptr<StateObserver> CompositeRequirement::Observe(IUser& user) const {
  auto observer = std::make_unique<CompositeStateObserver>([this, &user] { return IsMet(user); });
  ForEachChild([&](const Requirement& child) { observer->AddChild(child.Observe(user)); });
  return observer;
}

void ListRequirement::ForEachChild(FunctionRef<void(const Requirement&)> visit) const {
  for (const RequirementPointer& requirement : Requirements) visit(*requirement);
}

void ListRequirement::DeclareFields(Fields<ListRequirement> fields) {
  fields("requirements", &ListRequirement::Requirements);
}

// Checks all requirements, because a check may draw a random number, and client and server must draw equally often.
RequirementResult AndRequirement::Check(IUser& user) const {
  std::unique_ptr<CheckLeft> left;  // stays null if all are met
  for (std::size_t i = 0; i < Requirements.size(); ++i) {
    RequirementResult result = Requirements[i]->Check(user);
    if (result.IsRight()) continue;

    if (!left) {
      // At first, all results are empty, which means that the requirement is met.
      left = std::make_unique<CheckLeft>();
      left->Results.resize(Requirements.size());
    }
    left->Results[i] = std::move(result);
  }
  return left;
}

// Checks all requirements, because a check may draw a random number, and client and server must draw equally often.
RequirementResult OrRequirement::Check(IUser& user) const {
  std::vector<RequirementResult> failures;
  bool isMet = false;
  for (const RequirementPointer& requirement : Requirements) {
    RequirementResult result = requirement->Check(user);
    if (result.IsRight()) isMet = true;
    if (!isMet) failures.push_back(std::move(result));
  }
  if (isMet) return {};

  auto left = std::make_unique<CheckLeft>();
  left->Results = std::move(failures);
  return left;
}

RequirementResult NotRequirement::Check(IUser& user) const {
  if (!Requirement->IsMet(user)) return {};
  auto left = std::make_unique<CheckLeft>();
  left->Requirement = Requirement;
  return left;
}

void NotRequirement::DeclareFields(Fields<NotRequirement> fields) {
  fields("requirement", &NotRequirement::Requirement);
}

}  // namespace Zendrik::Shared
