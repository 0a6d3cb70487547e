#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// This is how a bonus for the first purchase is given only once.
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

// Awarded when the player gets a product that they have paid for. The product's offers then count the purchase.
struct CompleteProductActionReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const ProductDescription& product) : Product(product) {}

    const ProductDescription& Product;
  };

  std::string Product;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CompleteProductActionReward> fields);
};

// Sets which offer of an OfferCollectionDescription the player can take next.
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

struct ResetOfferPurchasesReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const OfferDescription& offer) : Offer(offer) {}

    const OfferDescription& Offer;
  };

  std::string Offer;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ResetOfferPurchasesReward> fields);
};

// Looks up in a ResourceRangeDescription how much a player gets. `landingValue` says how far they have come. Throws an
// IndexError if the table has no amount for them.
std::int64_t GetRewardByLandingValue(IUser& user, std::string_view rangeId, std::int64_t landingValue);

}  // namespace Zendrik::Shared
