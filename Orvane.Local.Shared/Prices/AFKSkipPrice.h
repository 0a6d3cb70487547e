#pragma once

#include "Orvane.Local.Shared/Counters/CounterPrice.h"

namespace Zendrik::Shared {

// What it costs to skip the wait of offline mining: a free skip, or else a bought one.
struct AFKSkipPrice final : Singleton<AFKSkipPrice, Price> {
  // The player had neither, and nothing was taken.
  struct FailResult : IPayResult {
    static void DeclareFields(Fields<FailResult>) {}
  };
  struct SuccessResult : IPayResult {
    struct Free;
    struct Pay;

    explicit SuccessResult(Shared::PayResult paid) : PayResult(std::move(paid)) {}

    Shared::PayResult PayResult;
  };

  const CounterPrice FreePrice{"free_skip_afk_amount", 1};

  PriceResult Check(IUser& user) const override;
  PayResult Pay(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;

 private:
  const CounterPrice _payPrice{"bought_pay_skip_amount", 1};
};

struct AFKSkipPrice::SuccessResult::Free : SuccessResult {
  using SuccessResult::SuccessResult;
};
struct AFKSkipPrice::SuccessResult::Pay : SuccessResult {
  using SuccessResult::SuccessResult;
};

}  // namespace Zendrik::Shared
