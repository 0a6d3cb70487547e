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
  const bool canPay = check.IsRight();
  if (canPay) return nullptr;

  // If the price has several parts, such as 50 supplies and 3 medals, each part has a result of its own.
  if (const auto* composite = dynamic_cast<const Shared::CompositePrice::CheckLeft*>(&check.AsLeft())) {
    for (const Shared::PriceResult& part : composite->Results) {
      if (const auto* lack = FindLackingCounter(part)) return lack;
    }
    return nullptr;
  }

  return dynamic_cast<const Shared::CounterPrice::CheckLeft*>(&check.AsLeft());
}

}  // namespace

bool ShowPromotionUtility::TryShowPromotion(const Shared::PriceResult& checkPrice) {
  if (!_lock.Unlocked.Value()) return false;  // the player can't buy anything in the store yet
  const auto* const lack = FindLackingCounter(checkPrice);
  const bool lacksSupplies = lack && lack->Counter.Id() == "supply";
  if (!lacksSupplies) return false;

  const std::int64_t missingSupplies = lack->Amount - _user.GetCounter("supply").Amount();
  Forget(_promotion.ShowBuyResources(missingSupplies));  // doesn't offer anything if the settings have no such offer
  return _promotion.IsOfferingResources();
}

}  // namespace Zendrik::Game
