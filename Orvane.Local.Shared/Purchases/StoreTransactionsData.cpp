#include "Orvane.Local.Shared/Purchases/StoreTransactionsData.h"

#include <fmt/format.h>

#include <string>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"

namespace Zendrik::Shared {

std::string IntentData::ToString() const {
  return fmt::format("id='{0}' storeProduct='{1}' product='{2}' offer='{3}'", Id.Value(),
                     StoreProduct.Value().value_or(""), Product.Value().value_or(""), Offer.Value().value_or(""));
}

StoreTransactionsData::StoreTransactionsData(const Metadata& metadata)
    : ReferenceMapData(metadata.StoreProducts.Enum()) {}

}  // namespace Zendrik::Shared
