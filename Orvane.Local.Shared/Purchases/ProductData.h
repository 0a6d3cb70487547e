#pragma once

#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Purchases/ReceiptData.h"

namespace Zendrik::Shared {

struct ProductData : CompositeData {
  explicit ProductData(const ProductDescription& description) : Description(description) {}

  const ProductDescription& Description;
  BoolData IsAvailable{*this, "is_available", true};
  Child<ReceiptData> Receipt{*this, "receipt"};  // of a purchase that waits for its action

  Framework::Event<> OnPurchased;

  void SetReceipt(const ReceiptData& receipt) { Receipt.Set(receipt); }
  // The purchase has been applied.
  void ClearReceipt() {
    Receipt.Clear();
    OnPurchased.Raise();
  }
};

}  // namespace Zendrik::Shared
