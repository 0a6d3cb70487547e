#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Prices/Price.h"

namespace Zendrik::Game {

class SituationalPromotionViewModel;
class StoreLock;

// Offers supplies for real money to a player who has too few of them to pay for something.
class ShowPromotionUtility {
 public:
  ShowPromotionUtility(Shared::IUser& user, StoreLock& lock, SituationalPromotionViewModel& promotion)
      : _user(user), _lock(lock), _promotion(promotion) {}

  // If the player has too few supplies to pay a price, offers them some, and returns true. Returns false if nothing is
  // offered, for example because the store is locked.
  bool TryShowPromotion(const Shared::PriceResult& checkPrice);

 private:
  Shared::IUser& _user;
  StoreLock& _lock;
  SituationalPromotionViewModel& _promotion;
};

}  // namespace Zendrik::Game
