#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// A purchase that the server has confirmed.
struct ReceiptData : CompositeData {
  StringData PaymentId{*this, "payment_id"};
  LongData PurchaseTime{*this, "purchase_time", 0, MaxLong};
  DoubleData Price{*this, "price"};
  StringData Currency{*this, "currency", 511};
  StringData OfferId{*this, "offer_id", 511};

  bool IsPending() const { return OfferId.Value() && !OfferId.Value()->empty(); }
  void Set(const ReceiptData& receipt);
  void Clear() { Set(ReceiptData()); }
};

struct ProductPurchasedEventData : CompositeData {
  StringData ProductId{*this, "offer_id", 511};
  Child<ReceiptData> Receipt{*this, "receipt"};
};

}  // namespace Zendrik::Shared
