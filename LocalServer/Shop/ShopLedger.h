#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Orvane.Framework/Fields/Fields.h"

namespace LocalServer {

struct ShopOrder {
  std::int64_t Id = 0;
  std::string Key;  // the client's, by which it is known when it is sent again
  std::int64_t Player = 0;
  std::string StoreProduct, Offer;
  std::int64_t Cents = 0;
  std::int64_t PaidAt = 0;  // it is pending until then
  bool IsDelivered = false;

  using Self = ShopOrder;
  static constexpr Framework::Members<&Self::Id, &Self::Key, &Self::Player, &Self::StoreProduct, &Self::Offer,
                                      &Self::Cents, &Self::PaidAt, &Self::IsDelivered>
      DeclareFields{};
};

// The books of the stand-in for the device's shop, a record of the world.
struct ShopLedger {
  static constexpr const char* RecordName = "shop";
  static constexpr std::int64_t PayLaterMs = 30'000;
  static constexpr std::size_t DeliveredKept = 100;

  std::int64_t LastId = 0;
  std::vector<ShopOrder> Orders;

  static constexpr Framework::Members<&ShopLedger::LastId, &ShopLedger::Orders> DeclareFields{};
};

}  // namespace LocalServer
