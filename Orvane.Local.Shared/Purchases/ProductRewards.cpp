/*
 * Carries out rewards that change a user's purchase state: a product's availability or receipt,
 * the position in an offer collection, and an offer's purchases. Each Award finds the data by the
 * configured id, changes it, and returns a Result that refers to the description. The lookup at
 * the end changes nothing itself: it turns a player's progress into an amount.
 */
#include "Orvane.Local.Shared/Purchases/ProductRewards.h"

#include <fmt/format.h>

#include <cstdint>
#include <memory>
#include <string_view>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferData.h"
#include "Orvane.Local.Shared/Purchases/ProductData.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult ChangeProductAvailableReward::Award(IUser& user) const {
  ProductData& product = user.GetProduct(Product);
  product.IsAvailable.SetValue(IsAvailable);
  return std::make_unique<Result>(product.Description);
}

void ChangeProductAvailableReward::DeclareFields(Fields<ChangeProductAvailableReward> fields) {
  fields("product", &ChangeProductAvailableReward::Product);
  // A reward that leaves this out makes the product unavailable.
  fields("is_available", &ChangeProductAvailableReward::IsAvailable, false);
}

AwardResult CompleteProductActionReward::Award(IUser& user) const {
  ProductData& product = user.GetProduct(Product);
  // This empties the receipt before it raises OnPurchased, so a handler that looks at the receipt
  // finds that it is no longer pending.
  product.ClearReceipt();
  return std::make_unique<Result>(product.Description);
}

void CompleteProductActionReward::DeclareFields(Fields<CompleteProductActionReward> fields) {
  fields("product", &CompleteProductActionReward::Product);
}

// An index that equals the number of offers means that none is left.
AwardResult OfferCollectionIndexReward::Award(IUser& user) const {
  OfferCollectionData& collection = user.GetOfferCollection(OfferCollection);
  const std::int64_t offerCount = std::ssize(collection.Description.OfferIds);
  // With 3 offers, an amount of 5 becomes 3, so none is left, and -2 becomes 0. The limits are
  // applied in 64 bits, before the cast below, so a huge amount can't wrap around to a valid
  // index.
  const std::int64_t index = std::clamp<std::int64_t>(Amount->GetLong(user), 0, offerCount);
  collection.CurrentIndex.SetValue(static_cast<std::int32_t>(index));
  return std::make_unique<Result>(collection.Description, collection.CurrentIndex.Value());
}

void OfferCollectionIndexReward::CollectInfluences(IUser& user, Influences& influences) const {
  Amount->CollectInfluences(user, influences);
}

void OfferCollectionIndexReward::DeclareFields(Fields<OfferCollectionIndexReward> fields) {
  fields("offer_collection", &OfferCollectionIndexReward::OfferCollection);
  fields("amount", &OfferCollectionIndexReward::Amount);
}

AwardResult ResetOfferPurchasesReward::Award(IUser& user) const {
  PurchasingOfferData& offer = user.GetOffer(Offer);
  offer.Reset();
  return std::make_unique<Result>(offer.Description);
}

void ResetOfferPurchasesReward::DeclareFields(Fields<ResetOfferPurchasesReward> fields) {
  fields("offer", &ResetOfferPurchasesReward::Offer);
}

// Players who have come further get more. `landingValue` says how far they are. Each landing value in the table has a
// reward value, and the greatest one that the player has reached counts.
std::int64_t GetRewardByLandingValue(IUser& user, std::string_view rangeId, std::int64_t landingValue) {
  const ResourceRangeDescription& range = user.Metadata().ResourceProductRanges.Get(rangeId);
  std::size_t nearest = 0;  // if there is none below, the first one counts
  std::int64_t nearestDistance = MaxLong;
  for (std::size_t i = 0; i < range.LandingValues.size(); ++i) {
    const std::int64_t distance = landingValue - range.LandingValues[i];
    const bool isAbove = distance < 0;
    // For the landing values 0, 10 and 50 and a player at 30, the distances are 30, 20 and -20, so
    // index 1 wins. The table needn't be sorted. If a landing value occurs twice, the first one
    // counts.
    if (isAbove || distance >= nearestDistance) continue;
    nearest = i;
    nearestDistance = distance;
  }
  // An empty list of landing values leaves `nearest` at 0, so the first reward value is used if
  // there is one.
  if (nearest >= range.RewardValues.size()) {
    throw Framework::IndexError(fmt::format("The resource range '{}' has no reward value {}", rangeId, nearest));
  }
  return range.RewardValues[nearest];
}

}  // namespace Zendrik::Shared
