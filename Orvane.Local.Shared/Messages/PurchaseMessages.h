#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"
#include "Orvane.Local.Shared/Purchases/StoreInfo.h"

namespace Zendrik::Shared {

// Tells the server that the player is about to pay for an offer in a store.
struct IntentPurchaseRequest : MessageWithTime {
  ReferenceData<OfferDescription> Offer;
  ReferenceData<StoreInfo> Store{*this, "store", StoreInfo::Enum()};

  explicit IntentPurchaseRequest(const Metadata& metadata);
  IntentPurchaseRequest(const Metadata& metadata, const OfferDescription& offer, const StoreInfo& store,
                        std::int64_t time);

  std::string_view Type() const override { return "intent_purchase_request"; }
};

// Tells the server that the player takes an offer that costs nothing, such as a gift in the store.
struct IntentFreeProductPurchaseRequest : MessageWithTime {
  ReferenceData<OfferDescription> Offer;
  ReferenceData<StoreInfo> Store{*this, "store", StoreInfo::Enum()};

  explicit IntentFreeProductPurchaseRequest(const Metadata& metadata);
  IntentFreeProductPurchaseRequest(const Metadata& metadata, const OfferDescription& offer, const StoreInfo& store,
                                   std::int64_t time);

  std::string_view Type() const override { return "intent_free_product_purchase_request"; }
};

}  // namespace Zendrik::Shared
