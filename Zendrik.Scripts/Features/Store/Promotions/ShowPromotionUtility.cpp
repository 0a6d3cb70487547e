#include "Zendrik.Scripts/Features/Store/Promotions/ShowPromotionUtility.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterPrice.h"
#include "Orvane.Local.Shared/Prices/StructuralPrices.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Store/Promotions/SituationalPromotion.h"
#include "Zendrik.Scripts/Features/Store/StoreLock.h"

namespace Zendrik::Game {
namespace {

const Services<ShowPromotionUtility> services;

const Shared::CounterPrice::CheckLeft* FindLackingCounter(const Shared::PriceResult& check) {
  if (check.IsRight()) return nullptr;
  if (const auto* composite = dynamic_cast<const Shared::CompositePrice::CheckLeft*>(&check.AsLeft())) {
    for (const Shared::PriceResult& part : composite->Results) {
      if (const auto* lack = FindLackingCounter(part)) return lack;
    }
  }
  return dynamic_cast<const Shared::CounterPrice::CheckLeft*>(&check.AsLeft());
}

}  // namespace

bool ShowPromotionUtility::TryShowPromotion(const Shared::PriceResult& checkPrice) {
  if (!_lock.Unlocked.Value()) return false;
  const auto* const lack = FindLackingCounter(checkPrice);
  if (!lack || lack->Counter.Id() != "supply") return false;
  Forget(_promotion.ShowBuyResources(lack->Amount - _user.GetCounter("supply").Amount()));
  return _promotion.IsOfferingResources();
}

}  // namespace Zendrik::Game
