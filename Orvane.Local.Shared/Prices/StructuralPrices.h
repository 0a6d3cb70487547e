#pragma once

#include "Orvane.Local.Shared/Prices/Price.h"

namespace Zendrik::Shared {

// Costs nothing.
struct FreePrice final : Singleton<FreePrice, Price> {
  struct Result : SharedResult<Result, IPayResult> {
    static void DeclareFields(Fields<Result>) {}
  };

  PriceResult Check(IUser&) const override { return {}; }
  PayResult Pay(IUser&) const override { return Result::Instance(); }
  void CollectInfluences(IUser&, Influences&) const override {}
};

// All prices are paid. Each is checked by itself: if two of them take 6 energy each, the player can pay with only 6.
struct CompositePrice final : Price {
  struct CheckLeft : ICheckPriceLeft {
    std::vector<PriceResult> Results;  // one for each price, also for those that the player can pay
  };
  struct Result : IPayResult {
    std::vector<PayResult> PayResults;

    void ForEachChild(FunctionRef<void(const IPayResult&)> visit) const override;
    static void DeclareFields(Fields<Result> fields);
  };

  std::vector<PricePointer> Prices;

  PriceResult Check(IUser& user) const override;
  PayResult Pay(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  std::unique_ptr<StateObserver> Observe(IUser& user) const override;
  void ForEachChild(FunctionRef<void(const Price&)> visit) const override;
  static void DeclareFields(Fields<CompositePrice> fields);
};

}  // namespace Zendrik::Shared
