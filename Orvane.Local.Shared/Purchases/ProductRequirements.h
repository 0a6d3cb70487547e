#pragma once

#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Met if the player has paid for the product, but hasn't got it yet.
struct ProductWaitingActionRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const ProductDescription& product) : Product(product) {}

    const ProductDescription& Product;
  };

  std::string Product;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<ProductWaitingActionRequirement> fields);
};

}  // namespace Zendrik::Shared
