#pragma once

#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

// The server's books on payments; no rule changes them.
namespace Zendrik::Shared {

// A purchase that has been begun.
struct IntentData : CompositeData {
  LongData Id{*this, "id", 0, MaxLong};
  StringData StoreProduct{*this, "store_product", 511};
  StringData Product{*this, "product", 511};
  StringData Offer{*this, "offer", 511};
};

struct ProductTransactionsData : CompositeData {
  ListData<IntentData> Intents{*this, "intents", 64};
  LongData LastCompletedTransaction{*this, "last_completed", 0, MaxLong};
  StringData LastCompletedProduct{*this, "last_completed_product", 511};
};

// Those of one store.
struct StoreTransactionsData : ReferenceMapData<StoreProductDescription, ProductTransactionsData> {
  explicit StoreTransactionsData(const Metadata& metadata);
};

}  // namespace Zendrik::Shared
