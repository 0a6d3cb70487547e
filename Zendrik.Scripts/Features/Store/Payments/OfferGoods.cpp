/*
 * Works out what an offer costs and what its product gives, from the configuration and the
 * player's state, and keeps nothing between calls. The cost comes from the store product's
 * metadata, into which PaymentsManager writes the shop's prices. The goods come from
 * RewardOfProduct, on which both GivesNothing and FirstCounterOfProduct build.
 */
#include "Zendrik.Scripts/Features/Store/Payments/OfferGoods.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Purchases/ProductRewards.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Common/Texts/NumberText.h"
#include "Zendrik.Scripts/Features/Rewards/PackTooltips.h"

namespace Zendrik::Game {

bool IsFree(const Shared::OfferDescription& offer) {
  return offer.StoreProduct == "free";
}

bool GivesNothing(Shared::IUser& user, const Shared::OfferDescription& offer) {
  const Shared::Reward& reward = RewardOfProduct(user, offer.Product);
  // Without cards, the purchase itself may be what the player wants, because the configuration can ask for it.
  if (!Shared::Exists<Shared::CollectionItemsPackReward>(reward)) return false;

  // A pack counts only if the player would get it now, and parts that merely note the purchase
  // don't count. So a refused pack with a CompleteProductActionReward gives nothing, but a counter
  // beside them makes the offer worth buying.
  const auto isGoods = [&](const Shared::Reward* part) {
    const auto* const pack = dynamic_cast<const Shared::CollectionItemsPackReward*>(part);
    if (pack) return WouldGetPack(*pack, user);
    const bool notesPurchase = dynamic_cast<const Shared::CompleteProductActionReward*>(part) ||
                               dynamic_cast<const Shared::ChangeProductAvailableReward*>(part) ||
                               dynamic_cast<const Shared::OfferCollectionIndexReward*>(part);
    return !notesPurchase;
  };
  return std::ranges::none_of(Shared::GetDueParts(reward, user), isGoods);
}

std::string FormattedCost(const Shared::IUser& user, const Shared::OfferDescription& offer) {
  // This comes before the lookup, so "free" needs no entry among the store products.
  if (IsFree(offer)) return Translate("free_label");
  const Shared::InternalProductMetadata& product =
      user.Metadata().StoreProducts.Get(offer.StoreProduct).ProductMetadata;
  // PaymentsManager refuses prices with a blank currency code, so an empty one means that it
  // hasn't written a price here.
  const bool hasPrice = !product.IsoCurrencyCode.empty();
  if (!hasPrice) return Translate("store_no_price");

  const double price = product.LocalizedPrice;
  // Whole prices lose their decimals: 5.0 becomes "5", but 4.5 becomes "4.50".
  const int decimals = price == std::floor(price) ? 0 : 2;
  const std::string number = TextHelper::LocalizeNumber(fmt::format("{:.{}f}", price, decimals));
  return number + " " + product.IsoCurrencyCode;
}

const Shared::Reward& RewardOfProduct(const Shared::IUser& user, std::string_view productId) {
  const Shared::Metadata& metadata = user.Metadata();
  // PaymentFacade makes this same action on delivery. The action must have a reward, because the
  // pointer isn't checked.
  return *metadata.Actions.Get(metadata.Products.Get(productId).ApplyAction).Reward;
}

Shared::CounterValue FirstCounterOfProduct(Shared::IUser& user, std::string_view productId) {
  // The order of the parts decides: with a pack, 100 "energy" and another counter, the result is
  // 100 "energy".
  for (const Shared::Reward* part : Shared::GetDueParts(RewardOfProduct(user, productId), user)) {
    const auto* const counter = dynamic_cast<const Shared::CounterReward*>(part);
    if (!counter) continue;
    return {counter->Counter, Shared::AmountToShow(*counter->Amount, user)};
  }
  return {"", 0};
}

}  // namespace Zendrik::Game
