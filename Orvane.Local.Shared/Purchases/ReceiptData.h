#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// The receipt for a purchase: the server has confirmed that the player has paid.
struct ReceiptData : CompositeData {
  StringData PaymentId{*this, "payment_id"};
  LongData PurchaseTime{*this, "purchase_time", 0, MaxLong};
  DoubleData Price{*this, "price"};
  StringData Currency{*this, "currency", 511};
  StringData OfferId{*this, "offer_id", 511};

  // The player has paid, but hasn't got the product yet.
  bool IsPending() const { return OfferId.Value() && !OfferId.Value()->empty(); }
  void Set(const ReceiptData& receipt);
  void Clear() { Set(ReceiptData()); }
};

// With this, the server tells the client that the player has paid for a product.
struct ProductPurchasedEventData : CompositeData {
  StringData ProductId{*this, "offer_id", 511};
  Child<ReceiptData> Receipt{*this, "receipt"};
};

}  // namespace Zendrik::Shared
