#include "Orvane.Local.Shared/Amounts/AmountModifier.h"

#include <algorithm>

#include "Orvane.Local.Shared/Amounts/OperatorAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterAmounts.h"
#include "Orvane.Local.Shared/Randoms/RandomAmounts.h"

namespace Zendrik::Shared {

std::int64_t AmountModifier::GetAmountValue(const Amount& amount, IUser& user) const {
  if (const auto* const pair = dynamic_cast<const PairAmount*>(&amount)) {
    const std::int64_t first = GetAmountValue(*pair->First, user);
    const std::int64_t second = GetAmountValue(*pair->Second, user);
    return pair->Execute(first, second);
  }
  const auto* const choice = dynamic_cast<const ChoosingAmount*>(&amount);
  if (choice && !choice->IsChoiceDrawn()) return GetAmountValue(choice->GetAmount(user), user);

  if (const auto* const counter = dynamic_cast<const CounterAmount*>(&amount)) {
    const auto fixed = std::ranges::find(Counters, counter->Counter, [](const auto& each) { return each.first; });
    return fixed != Counters.end() ? fixed->second : amount.GetLong(user);
  }
  const auto* const range = dynamic_cast<const RandomRangeAmount*>(&amount);
  if (range && LeastOfRange) return std::max(GetAmountValue(*range->Min, user), *LeastOfRange);
  if (!amount.IsDrawn()) return amount.GetLong(user);

  // A random range has its limits as children, and a draw has what it chooses from.
  std::optional<std::int64_t> least;
  amount.ForEachChild([&](const Amount& child) {
    const std::int64_t value = GetAmountValue(child, user);
    least = std::min(least.value_or(value), value);
  });
  return least.value_or(0);
}

}  // namespace Zendrik::Shared
