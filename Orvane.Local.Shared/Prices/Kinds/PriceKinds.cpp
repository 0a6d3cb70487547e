#include "Orvane.Local.Shared/Albums/CollectionPrice.h"
#include "Orvane.Local.Shared/Counters/CounterPrice.h"
#include "Orvane.Local.Shared/PathGenerator/BlackboardCounters.h"
#include "Orvane.Local.Shared/Prices/AFKSkipPrice.h"
#include "Orvane.Local.Shared/Prices/Price.h"
#include "Orvane.Local.Shared/Prices/StructuralPrices.h"

namespace Zendrik::Shared {

// The compiled configuration stores the position in this list, so a new kind goes to the end.
void Price::DeclareVariants(Variants<PricePointer> variants) {
  variants.Add<CompositePrice>("composite");
  variants.Add<CounterPrice>("counter");
  variants.Add<BlackboardPrice>("blackboard");
  variants.Add<FreePrice>("free");
  variants.Add<CollectionPrice>("collection");
  variants.Add<AFKSkipPrice>("afk_price");
}

// Stored data refers to a kind by its position in this list, so a new kind goes to the end.
void IPayResult::DeclareVariants(Variants<PayResult> variants) {
  variants.Add<CompositePrice::Result>("composite");
  variants.Add<CounterPrice::Result>("counter");
  variants.Add<CounterPrice::Result>("blackboard");  // a blackboard consists of counters too, so the result is the same
  variants.Add<FreePrice::Result>("free");
  variants.Add<CollectionPrice::Result>("collection");
  variants.Add<CollectionItemPrice::Result>("collection_item");
  variants.Add<AFKSkipPrice::FailResult>("afk_fail_skip");
  // Reading a success gives a failure, too. This does no harm, because at present, nobody stores these results.
  variants.Add<AFKSkipPrice::FailResult>("afk_success_skip");
}

}  // namespace Zendrik::Shared
