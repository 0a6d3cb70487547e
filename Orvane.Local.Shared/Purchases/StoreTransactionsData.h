#pragma once

#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

// What the server writes down about a player's payments. No rule of the game changes it.
namespace Zendrik::Shared {

// A purchase that the player has begun, but perhaps not paid for.
struct IntentData : CompositeData {
  LongData Id{*this, "id", 0, MaxLong};
  StringData StoreProduct{*this, "store_product", 511};
  StringData Product{*this, "product", 511};
  StringData Offer{*this, "offer", 511};
};

// The payments for one StoreProductDescription.
struct ProductTransactionsData : CompositeData {
  ListData<IntentData> Intents{*this, "intents", 64};
  LongData LastCompletedTransaction{*this, "last_completed", 0, MaxLong};
  StringData LastCompletedProduct{*this, "last_completed_product", 511};
};

// All payments in one store.
struct StoreTransactionsData : ReferenceMapData<StoreProductDescription, ProductTransactionsData> {
  explicit StoreTransactionsData(const Metadata& metadata);
};

}  // namespace Zendrik::Shared
