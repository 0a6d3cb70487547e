#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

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

// Ends the wait of a purchase, which the product's offers then count.
struct CompleteProductActionReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const ProductDescription& product) : Product(product) {}

    const ProductDescription& Product;
  };

  std::string Product;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CompleteProductActionReward> fields);
};

struct OfferCollectionIndexReward : Reward {
  struct Result : IAwardResult {
    Result(const OfferCollectionDescription& offerCollection, int index)
        : OfferCollection(offerCollection), Index(index) {}

    const OfferCollectionDescription& OfferCollection;
    int Index;
  };

  std::string OfferCollection;
  AmountPointer Amount;  // the new index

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

// What the range gives for the largest of its landing values that is not above this one; below them all, its first.
std::int64_t GetRewardByLandingValue(IUser& user, std::string_view rangeId, std::int64_t landingValue);

}  // namespace Zendrik::Shared
