#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Sets whether the player can still get a product. This is how a bonus for the first purchase is given only once.
struct ChangeProductAvailableReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const ProductDescription& product) : Product(product) {}

    const ProductDescription& Product;
  };

  std::string Product;
  bool IsAvailable = false;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ChangeProductAvailableReward> fields);
};

// Awarded when the player gets a product that they have paid for. Removes the receipt, and lets the product's offers
// count the purchase.
struct CompleteProductActionReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const ProductDescription& product) : Product(product) {}

    const ProductDescription& Product;
  };

  std::string Product;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CompleteProductActionReward> fields);
};

// Sets which offer of an OfferCollectionDescription is shown now.
struct OfferCollectionIndexReward : Reward {
  struct Result : IAwardResult {
    Result(const OfferCollectionDescription& offerCollection, int index)
        : OfferCollection(offerCollection), Index(index) {}

    const OfferCollectionDescription& OfferCollection;
    int Index;
  };

  std::string OfferCollection;
  AmountPointer Amount;  // the index of the offer; the number of offers for none

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<OfferCollectionIndexReward> fields);
};

// Forgets how often the player has bought an offer.
struct ResetOfferPurchasesReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const OfferDescription& offer) : Offer(offer) {}

    const OfferDescription& Offer;
  };

  std::string Offer;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ResetOfferPurchasesReward> fields);
};

// Looks up in a table how much a player gets. Such a table, a ResourceRangeDescription, gives more to players who have
// come further, and `landingValue` says how far this player has come. Throws an IndexError if the table has no amount
// for them.
std::int64_t GetRewardByLandingValue(IUser& user, std::string_view rangeId, std::int64_t landingValue);

}  // namespace Zendrik::Shared
