#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Prices/Price.h"

namespace Zendrik::Shared {

// The player gives Amount copies of each card of a collection. This is how a full set is handed in for its prize.
struct CollectionPrice final : Price {
  struct CheckLeft : ICheckPriceLeft {
    explicit CheckLeft(const Shared::CollectionDescription& collection) : CollectionDescription(collection) {}

    const Shared::CollectionDescription& CollectionDescription;
  };
  struct Result : IPayResult {
    std::string Collection;
    std::int32_t Amount = 0;

    static void DeclareFields(Fields<Result> fields);
  };

  std::string Collection;
  AmountPointer Amount;

  PriceResult Check(IUser& user) const override;
  PayResult Pay(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CollectionPrice> fields);
};

// The game has no such price. But the format of stored results has a place for its result, and this type fills it.
struct CollectionItemPrice {
  struct Result : IPayResult {
    std::string Item;
    std::int32_t Amount = 0;

    static void DeclareFields(Fields<Result> fields);
  };
};

}  // namespace Zendrik::Shared
