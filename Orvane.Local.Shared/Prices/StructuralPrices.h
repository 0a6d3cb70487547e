#pragma once

#include "Orvane.Local.Shared/Prices/Price.h"

namespace Zendrik::Shared {

struct FreePrice final : Singleton<FreePrice, Price> {
  struct Result : SharedResult<Result, IPayResult> {
    static void DeclareFields(Fields<Result>) {}
  };

  PriceResult Check(IUser&) const override { return {}; }
  PayResult Pay(IUser&) const override { return Result::Instance(); }
  void CollectInfluences(IUser&, Influences&) const override {}
};

// All of them. Each is checked by itself, so two on one counter each see its full balance.
struct CompositePrice final : Price {
  struct CheckLeft : ICheckPriceLeft {
    std::vector<PriceResult> Results;  // of those that can be paid, too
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
