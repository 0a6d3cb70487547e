#pragma once

#include <string>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"

// What an offer costs and what the player gets for it, for the screens that sell offers.
namespace Zendrik::Game {

bool IsFree(const Shared::OfferDescription& offer);
// Whether the offer has only packs of cards, and the player wouldn't get any now, because no album is open.
bool GivesNothing(Shared::IUser& user, const Shared::OfferDescription& offer);
// Returns a text such as "4.99 USD", or a word such as "free" if the offer has no price.
std::string FormattedCost(const Shared::IUser& user, const Shared::OfferDescription& offer);

const Shared::Reward& RewardOfProduct(const Shared::IUser& user, std::string_view productId);
// Returns, for example, 100 "energy". If the product gives no counter, the id is empty and the value is 0. The value is
// also 0 if chance decides about it.
Shared::CounterValue FirstCounterOfProduct(Shared::IUser& user, std::string_view productId);

}  // namespace Zendrik::Game
