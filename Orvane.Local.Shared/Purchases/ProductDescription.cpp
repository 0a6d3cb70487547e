/*
 * Ties the configuration's field names to the members of products, store products and resource
 * ranges. A StoreProductDescription holds one entry for each store, and DeclareVariants lists the
 * kinds that such an entry can have.
 */
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"

namespace Zendrik::Shared {

void ProductDescription::DeclareFields(Fields<ProductDescription> fields) {
  fields("apply_action", &ProductDescription::ApplyAction);
  fields("is_first_time_purchase_product", &ProductDescription::IsFirstTimePurchaseProduct, false);
}

void StoreProduct::DeclareFields(Fields<StoreProduct> fields) {
  fields("id", &StoreProduct::IdInStore, "");
}

// The compiled configuration stores the position in this list, so a new store goes to the end.
void StoreProduct::DeclareVariants(Variants<StoreProductPointer> variants) {
  // Of these three, only the test store has a DeclareFields of its own. The other two inherit the
  // one of StoreProduct, which declares just "id".
  variants.Add<TestStoreProduct>("test_store_product");
  variants.Add<GooglePlayStoreProduct>("google_play_store_product");
  variants.Add<AppStoreStoreProduct>("app_store_store_product");
}

void TestStoreProduct::DeclareFields(Fields<TestStoreProduct> fields) {
  StoreProduct::DeclareFields(fields);
  fields("title", &TestStoreProduct::Title, "");
  fields("description", &TestStoreProduct::Description, "");
  fields("currency", &TestStoreProduct::CurrencyCode, "");
  fields("price", &TestStoreProduct::Price, 0);
}

void StoreProductDescription::DeclareFields(Fields<StoreProductDescription> fields) {
  fields("default_product", &StoreProductDescription::DefaultProduct, "");
  fields("reference_price", &StoreProductDescription::ReferencePrice, 0);
  fields("store_products", &StoreProductDescription::StoreProducts);
}

void ResourceRangeDescription::DeclareFields(Fields<ResourceRangeDescription> fields) {
  // GetRewardByLandingValue pairs the two lists by index. If the landing value it picks has no
  // reward at the same index, it throws an IndexError.
  fields("landing_values", &ResourceRangeDescription::LandingValues);
  fields("reward_values", &ResourceRangeDescription::RewardValues);
}

}  // namespace Zendrik::Shared
