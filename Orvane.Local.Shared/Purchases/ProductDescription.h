#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Purchases/StoreInfo.h"

namespace Zendrik::Shared {

// What the player gets for a purchase. For example, the product "energy_pack_1" gives 60 energy.
struct ProductDescription : Description {
  using Description::Description;

  std::string ApplyAction;                  // the id of the action that gives it to them
  bool IsFirstTimePurchaseProduct = false;  // not used

  static void DeclareFields(Fields<ProductDescription> fields);
};

// What one store, such as Google Play, knows about something that players can pay for.
struct StoreProduct;
using StoreProductPointer = std::shared_ptr<const StoreProduct>;
struct StoreProduct {
  virtual ~StoreProduct() = default;

  std::string IdInStore;  // if empty, the store uses the id of the StoreProductDescription

  static void DeclareFields(Fields<StoreProduct> fields);
  static void DeclareVariants(Variants<StoreProductPointer> variants);
};

// This store is a stand-in for trying out purchases, and takes no real money.
struct TestStoreProduct : StoreProduct {
  std::string Title;
  std::string Description;
  std::string CurrencyCode;
  double Price = 0;

  static void DeclareFields(Fields<TestStoreProduct> fields);
};
struct GooglePlayStoreProduct : StoreProduct {};
struct AppStoreStoreProduct : StoreProduct {};

// What the store of the player's device says about a product, in the player's language and currency.
struct InternalProductMetadata {
  std::string LocalizedPriceString;
  std::string LocalizedTitle;
  std::string LocalizedDescription;
  std::string IsoCurrencyCode;
  double LocalizedPrice = 0;
};

// Something with a price that players can pay for in a store. OfferDescription says what they get for it.
struct StoreProductDescription : Description {
  using Description::Description;

  std::string DefaultProduct;                                       // not used
  std::int64_t ReferencePrice = 0;                                  // in cents
  OrderedMap<const StoreInfo*, StoreProductPointer> StoreProducts;  // how each store knows it
  // The client fills this in when the store has answered. It isn't a part of the configuration.
  mutable InternalProductMetadata ProductMetadata;

  static void DeclareFields(Fields<StoreProductDescription> fields);
};

// A product may give more to players who have come further, which a counter says. With the LandingValues 0, 10 and 50,
// and the RewardValues 100, 200 and 500, they get 100 below 10, 200 from 10 on, and 500 from 50 on.
struct ResourceRangeDescription : Description {
  using Description::Description;

  std::vector<std::int32_t> LandingValues;
  std::vector<std::int64_t> RewardValues;  // one for each of the LandingValues

  static void DeclareFields(Fields<ResourceRangeDescription> fields);
};

}  // namespace Zendrik::Shared
