#include "Orvane.Local.Shared/Prices/AFKSkipPrice.h"

namespace Zendrik::Shared {

PriceResult AFKSkipPrice::Check(IUser& user) const {
  const bool hasFreeSkip = FreePrice.Check(user).IsRight();
  if (hasFreeSkip) return {};
  return _payPrice.Check(user);
}

// The player uses up the day's free skip, or one of those that they have bought before.
PayResult AFKSkipPrice::Pay(IUser& user) const {
  const bool hasFreeSkip = FreePrice.Check(user).IsRight();
  if (hasFreeSkip) return std::make_unique<SuccessResult::Free>(FreePrice.Pay(user));

  const bool hasBoughtSkip = _payPrice.Check(user).IsRight();
  if (hasBoughtSkip) return std::make_unique<SuccessResult::Pay>(_payPrice.Pay(user));

  return std::make_unique<FailResult>();
}

void AFKSkipPrice::CollectInfluences(IUser& user, Influences& influences) const {
  FreePrice.CollectInfluences(user, influences);
  _payPrice.CollectInfluences(user, influences);
}

}  // namespace Zendrik::Shared
