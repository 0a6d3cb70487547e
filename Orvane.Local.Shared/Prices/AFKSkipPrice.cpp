#include "Orvane.Local.Shared/Prices/AFKSkipPrice.h"

namespace Zendrik::Shared {

PriceResult AFKSkipPrice::Check(IUser& user) const {
  return FreePrice.Check(user).IsRight() ? PriceResult() : _payPrice.Check(user);
}

PayResult AFKSkipPrice::Pay(IUser& user) const {
  if (FreePrice.Check(user).IsRight()) return std::make_unique<SuccessResult::Free>(FreePrice.Pay(user));
  if (_payPrice.Check(user).IsRight()) return std::make_unique<SuccessResult::Pay>(_payPrice.Pay(user));
  return std::make_unique<FailResult>();
}

void AFKSkipPrice::CollectInfluences(IUser& user, Influences& influences) const {
  FreePrice.CollectInfluences(user, influences);
  _payPrice.CollectInfluences(user, influences);
}

}  // namespace Zendrik::Shared
