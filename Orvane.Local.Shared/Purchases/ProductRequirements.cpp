/*
 * Tells whether a product is paid for but not yet handed over, judging by the receipt in the
 * user's product data.
 */
#include "Orvane.Local.Shared/Purchases/ProductRequirements.h"

#include <memory>

#include "Orvane.Local.Shared/Purchases/ProductData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

RequirementResult ProductWaitingActionRequirement::Check(IUser& user) const {
  const ProductData& product = user.GetProduct(Product);
  // An empty result means that the requirement is met.
  if (product.Receipt.IsPending()) return {};
  return std::make_unique<CheckLeft>(product.Description);
}

void ProductWaitingActionRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  // The receipt is a part of this data, so Check can give another answer when it changes.
  influences.push_back(&user.GetProduct(Product));
}

void ProductWaitingActionRequirement::DeclareFields(Fields<ProductWaitingActionRequirement> fields) {
  fields("product", &ProductWaitingActionRequirement::Product);
}

}  // namespace Zendrik::Shared
