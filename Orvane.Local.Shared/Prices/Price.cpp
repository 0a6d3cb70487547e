/*
 * Gives prices a default observer, which runs Check again to see whether the player can pay, and
 * one shared free price.
 */
#include "Orvane.Local.Shared/Prices/Price.h"

#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Prices/StructuralPrices.h"

namespace Zendrik::Shared {

std::unique_ptr<StateObserver> Price::Observe(IUser& user) const {
  // The lambda keeps this and user without owning them, so both must outlive the observer.
  auto observer = std::make_unique<StateObserver>([this, &user] { return Check(user).IsRight(); });
  observer->AddDependedData(user, *this);
  return observer;
}

const PricePointer& Price::Free() {
  static const PricePointer free = FreePrice::Instance();
  return free;
}

}  // namespace Zendrik::Shared
