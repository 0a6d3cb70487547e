#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Prices/Price.h"

namespace Zendrik::Shared {

// A price that is taken from one of the player's counters, such as 10 energy.
struct CounterPrice : Price {
  struct CheckLeft : ICheckPriceLeft {
    CheckLeft(const CounterDescription& counter, std::int64_t amount) : Counter(counter), Amount(amount) {}

    const CounterDescription& Counter;
    std::int64_t Amount;  // the whole price, not only what the player lacks
  };
  struct Result : IPayResult {
    std::string Counter;
    std::int64_t Amount = 0;

    static void DeclareFields(Fields<Result> fields);
  };

  CounterPrice() = default;
  CounterPrice(std::string counter, AmountPointer amount) : Counter(std::move(counter)), Amount(std::move(amount)) {}

  std::string Counter;
  AmountPointer Amount;

  // Derived types can use another counter.
  virtual ICounterData& FindCounter(IUser& user) const;

  PriceResult Check(IUser& user) const override;
  PayResult Pay(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CounterPrice> fields);
};

}  // namespace Zendrik::Shared
