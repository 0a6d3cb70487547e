/*
 * Lists the stores as fixed items, which StoreProductDescription uses as the keys of its store
 * products.
 */
#pragma once

#include <string_view>

#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

struct StoreRules {
  std::string_view Name;
  std::string_view StoreKey;
  bool UseIntIdAsStoreId = false;  // false for all of these stores
};
using StoreInfo = StaticItem<struct StoreInfos, StoreRules>;
struct StoreInfos : Enum<StoreInfo> {
  // The inner braces fill Name and then StoreKey; UseIntIdAsStoreId keeps its default.
  StoreInfo Test{"test", *this, {"Test", "Test"}};
  StoreInfo Apple{"apple_app_store", *this, {"Apple", "AppleAppStore"}};
  StoreInfo GooglePlay{"google_play", *this, {"Google Play", "GooglePlay"}};
};

}  // namespace Zendrik::Shared
