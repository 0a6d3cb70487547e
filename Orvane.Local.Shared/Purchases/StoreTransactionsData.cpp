/*
 * Sets up the map of payments with the metadata's store products as the set of possible keys.
 */
#include "Orvane.Local.Shared/Purchases/StoreTransactionsData.h"

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"

namespace Zendrik::Shared {

StoreTransactionsData::StoreTransactionsData(const Metadata& metadata)
    : ReferenceMapData(metadata.StoreProducts.Enum()) {}

}  // namespace Zendrik::Shared
