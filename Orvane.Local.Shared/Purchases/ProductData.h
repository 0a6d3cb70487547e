#pragma once

#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Purchases/ReceiptData.h"

namespace Zendrik::Shared {

struct ProductData : CompositeData {
  explicit ProductData(const ProductDescription& description) : Description(description) {}

  const ProductDescription& Description;
  BoolData IsAvailable{*this, "is_available", true};  // false if the player can't get the product any more
  Child<ReceiptData> Receipt{*this, "receipt"};       // empty, except while the player waits for the product

  // Raised when the player has got the product.
  Framework::Event<> OnPurchased;

  void SetReceipt(const ReceiptData& receipt) { Receipt.Set(receipt); }
  void ClearReceipt() {
    Receipt.Clear();
    OnPurchased.Raise();
  }
};

}  // namespace Zendrik::Shared
