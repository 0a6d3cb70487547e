#pragma once

#include <string>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"

// What an offer costs and what the player gets for it, for the screens that sell offers.
namespace Zendrik::Game {

bool IsFree(const Shared::OfferDescription& offer);
// Returns the price as a text, such as "4.99 USD". For a free offer, or if the shop hasn't named a price, returns a
// word instead, such as "free".
std::string FormattedCost(const Shared::IUser& user, const Shared::OfferDescription& offer);

// Returns what the player gets with the product.
const Shared::Reward& RewardOfProduct(const Shared::IUser& user, std::string_view productId);
// Returns the first counter that the player gets with the product, and how much of it, such as 100 "energy". If the
// product gives no counter, the id is empty and the value is 0.
Shared::CounterValue FirstCounterOfProduct(Shared::IUser& user, std::string_view productId);

}  // namespace Zendrik::Game
