/*
 * Supplies the defaults that kinds of requirement inherit, the two constant requirements, and the
 * operator that joins two requirements into one.
 */
#include "Orvane.Local.Shared/Requirements/Requirement.h"

#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Requirements/LogicRequirements.h"

namespace Zendrik::Shared {

// By default, an observer checks the requirement again whenever something on which it depends has changed.
std::unique_ptr<StateObserver> Requirement::Observe(IUser& user) const {
  // The function keeps a pointer to this requirement and a reference to the user, so both must
  // outlive the observer.
  auto observer = std::make_unique<StateObserver>([this, &user] { return IsMet(user); });
  observer->AddDependedData(user, *this);
  return observer;
}

bool Requirement::IsDrawn() const {
  bool isDrawn = false;
  // A requirement without children gives false, so a kind that draws by itself must override this.
  ForEachChild([&](const Requirement& child) { isDrawn |= child.IsDrawn(); });
  return isDrawn;
}

const RequirementPointer& Requirement::True() {
  static const RequirementPointer always = TrueRequirement::Instance();
  return always;
}

const RequirementPointer& Requirement::False() {
  static const RequirementPointer never = FalseRequirement::Instance();
  return never;
}

RequirementPointer operator&(const RequirementPointer& first, const RequirementPointer& second) {
  if (!first || !second) return first ? first : second;

  if (first == Requirement::True()) return second;
  if (second == Requirement::True()) return first;
  if (first == Requirement::False() || second == Requirement::False()) return Requirement::False();

  // Nested lists are flattened: (a & b) & c becomes one list of a, b, c. The parts keep their
  // order, and are copied into a new object because the operands may be shared.
  auto both = std::make_shared<AndRequirement>();
  for (const RequirementPointer& requirement : {first, second}) {
    if (const auto* all = dynamic_cast<const AndRequirement*>(requirement.get())) {
      both->Requirements.insert(both->Requirements.end(), all->Requirements.begin(), all->Requirements.end());
    } else {
      both->Requirements.push_back(requirement);
    }
  }
  return both;
}

}  // namespace Zendrik::Shared
