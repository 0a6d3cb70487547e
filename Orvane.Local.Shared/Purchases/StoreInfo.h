#pragma once

#include <string_view>

#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// A store through which players pay.
struct StoreRules {
  std::string_view Name;
  std::string_view StoreKey;
  bool UseIntIdAsStoreId = false;
};
using StoreInfo = StaticItem<struct StoreInfos, StoreRules>;
struct StoreInfos : Enum<StoreInfo> {
  StoreInfo Test{"test", *this, {"Test", "Test"}};
  StoreInfo Apple{"apple_app_store", *this, {"Apple", "AppleAppStore"}};
  StoreInfo GooglePlay{"google_play", *this, {"Google Play", "GooglePlay"}};
};

}  // namespace Zendrik::Shared
