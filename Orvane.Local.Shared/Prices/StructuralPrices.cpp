#include "Orvane.Local.Shared/Prices/StructuralPrices.h"

#include "Orvane.Local.Shared/Observers/Observer.h"

namespace Zendrik::Shared {

void CompositePrice::Result::ForEachChild(FunctionRef<void(const IPayResult&)> visit) const {
  for (const PayResult& paid : PayResults) visit(*paid);
}

void CompositePrice::Result::DeclareFields(Fields<Result> fields) {
  fields("inner_results", &Result::PayResults);
}

// If the player can't pay all prices, the result says for each of them whether they can.
PriceResult CompositePrice::Check(IUser& user) const {
  std::unique_ptr<CheckLeft> left;  // remains null if the player can pay them all
  for (std::size_t i = 0; i < Prices.size(); ++i) {
    PriceResult result = Prices[i]->Check(user);
    if (result.IsRight()) continue;
    if (!left) {
      left = std::make_unique<CheckLeft>();
      left->Results.resize(Prices.size());  // at first, these say that the player can pay
    }
    left->Results[i] = std::move(result);
  }
  return left;
}

PayResult CompositePrice::Pay(IUser& user) const {
  auto result = std::make_unique<Result>();
  for (const PricePointer& price : Prices) result->PayResults.push_back(price->Pay(user));
  return result;
}

void CompositePrice::CollectInfluences(IUser& user, Influences& influences) const {
  for (const PricePointer& price : Prices) price->CollectInfluences(user, influences);
}

std::unique_ptr<StateObserver> CompositePrice::Observe(IUser& user) const {
  auto observer = std::make_unique<CompositeStateObserver>([this, &user] { return Check(user).IsRight(); });
  for (const PricePointer& price : Prices) observer->AddChild(price->Observe(user));
  return observer;
}

void CompositePrice::ForEachChild(FunctionRef<void(const Price&)> visit) const {
  for (const PricePointer& price : Prices) visit(*price);
}

void CompositePrice::DeclareFields(Fields<CompositePrice> fields) {
  fields("prices", &CompositePrice::Prices);
}

}  // namespace Zendrik::Shared
