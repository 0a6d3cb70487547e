/*
 * Copies a receipt field by field, which also serves Clear(), since that passes a newly made
 * receipt.
 */
#include "Orvane.Local.Shared/Purchases/ReceiptData.h"

namespace Zendrik::Shared {

void ReceiptData::Set(const ReceiptData& receipt) {
  // A field left out here would keep its old value after Clear().
  PaymentId.SetValue(receipt.PaymentId.Value());
  PurchaseTime.SetValue(receipt.PurchaseTime.Value());
  Price.SetValue(receipt.Price.Value());
  Currency.SetValue(receipt.Currency.Value());
  OfferId.SetValue(receipt.OfferId.Value());
}

}  // namespace Zendrik::Shared
