#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Orvane.Framework/Fields/Fields.h"

namespace LocalServer {

// Something that a player has ordered for money.
struct ShopOrder {
  std::int64_t Id = 0;
  std::string Key;          // chosen by the client, so that an order which is sent twice is recognised
  std::int64_t Player = 0;  // the player's public id
  std::string StoreProduct, Offer;
  std::int64_t Cents = 0;
  std::int64_t PaidAt = 0;   // may lie in the future; until then the payment is pending
  bool IsDelivered = false;  // whether the player has got a receipt for it

  using Self = ShopOrder;
  static constexpr Framework::Members<&Self::Id, &Self::Key, &Self::Player, &Self::StoreProduct, &Self::Offer,
                                      &Self::Cents, &Self::PaidAt, &Self::IsDelivered>
      DeclareFields{};
};

// On a phone, the app store would have the orders. Here, the server plays the store.
struct ShopLedger {
  static constexpr const char* RecordName = "shop";
  static constexpr std::int64_t PayLaterMs = 30'000;  // after how long whoever chooses "pay later" has paid
  static constexpr std::size_t DeliveredKept = 100;   // how many delivered orders are remembered

  std::int64_t LastId = 0;
  std::vector<ShopOrder> Orders;

  static constexpr Framework::Members<&ShopLedger::LastId, &ShopLedger::Orders> DeclareFields{};
};

}  // namespace LocalServer
