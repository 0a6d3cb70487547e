#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Purchases/StoreInfo.h"

namespace Zendrik::Shared {

// What a purchase gives to the player.
struct ProductDescription : Description {
  using Description::Description;

  std::string ApplyAction;
  bool IsFirstTimePurchaseProduct = false;

  static void DeclareFields(Fields<ProductDescription> fields);
};

// A product as one store knows it.
struct StoreProduct;
using StoreProductPointer = std::shared_ptr<const StoreProduct>;
struct StoreProduct {
  virtual ~StoreProduct() = default;

  std::string IdInStore;  // when empty, the id of its StoreProductDescription

  static void DeclareFields(Fields<StoreProduct> fields);
  static void DeclareVariants(Variants<StoreProductPointer> variants);
};

struct TestStoreProduct : StoreProduct {
  std::string Title;
  std::string Description;
  std::string CurrencyCode;
  double Price = 0;

  static void DeclareFields(Fields<TestStoreProduct> fields);
};
struct GooglePlayStoreProduct : StoreProduct {};
struct AppStoreStoreProduct : StoreProduct {};

// What the device's store says about a product.
struct InternalProductMetadata {
  std::string LocalizedPriceString;
  std::string LocalizedTitle;
  std::string LocalizedDescription;
  std::string IsoCurrencyCode;
  double LocalizedPrice = 0;
};

// What the player pays for.
struct StoreProductDescription : Description {
  using Description::Description;

  std::string DefaultProduct;
  std::int64_t ReferencePrice = 0;
  OrderedMap<const StoreInfo*, StoreProductPointer> StoreProducts;
  // Not stored: the client fills it in once the store has answered.
  mutable InternalProductMetadata ProductMetadata;

  static void DeclareFields(Fields<StoreProductDescription> fields);
};

// A table from how far the player has come to what a product gives.
struct ResourceRangeDescription : Description {
  using Description::Description;

  std::vector<std::int32_t> LandingValues;
  std::vector<std::int64_t> RewardValues;  // one for each of them

  static void DeclareFields(Fields<ResourceRangeDescription> fields);
};

}  // namespace Zendrik::Shared
