#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Prices/Price.h"

namespace Zendrik::Game {

class SituationalPromotionViewModel;
class StoreLock;

// Offers the supplies that a price has failed for. A service of the session.
class ShowPromotionUtility {
 public:
  ShowPromotionUtility(Shared::IUser& user, StoreLock& lock, SituationalPromotionViewModel& promotion)
      : _user(user), _lock(lock), _promotion(promotion) {}

  // False while the store is locked, and for a check that has passed or failed for anything else.
  bool TryShowPromotion(const Shared::PriceResult& checkPrice);

 private:
  Shared::IUser& _user;
  StoreLock& _lock;
  SituationalPromotionViewModel& _promotion;
};

}  // namespace Zendrik::Game
