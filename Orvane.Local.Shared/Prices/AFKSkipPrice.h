#pragma once

#include "Orvane.Local.Shared/Counters/CounterPrice.h"

namespace Zendrik::Shared {

// The price for getting at once what the mine digs in several hours. The player pays with the day's free skip, or if
// they have used that, with one that they have bought.
struct AFKSkipPrice final : Singleton<AFKSkipPrice, Price> {
  // The result if the player has neither kind of skip. Nothing was taken.
  struct FailResult : IPayResult {
    static void DeclareFields(Fields<FailResult>) {}
  };
  // Free means the day's free skip, and Pay one that the player had bought.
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
