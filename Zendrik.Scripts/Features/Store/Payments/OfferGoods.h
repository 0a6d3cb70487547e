#pragma once

#include <string>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"

// What an offer costs and what its products give, for the screens that sell it.
namespace Zendrik::Game {

bool IsFree(const Shared::OfferDescription& offer);
// "4.99 USD". A word stands for what is free, and for a price that the shop has not named.
std::string FormattedCost(const Shared::IUser& user, const Shared::OfferDescription& offer);

const Shared::Reward& RewardOfProduct(const Shared::IUser& user, std::string_view productId);
// No id and 0 where it gives no counter.
Shared::CounterValue FirstCounterOfProduct(Shared::IUser& user, std::string_view productId);

}  // namespace Zendrik::Game
